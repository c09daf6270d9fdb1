#include "game/appearance/makeup/Stars.h"

#include "engine/frame/World.h"
#include "engine/ui/Interface.h"

namespace game {

using engine::Ease;

// ---------------------------------------------------------------- one star

void GameGoldMoveView::Begin(int value, Ref<SceneObject> target) {
  value_ = value;
  target_ = target;
  waiting_ = StartRoutine(Wait());
}

// It jumps up and rocks; then it beats, so that nobody overlooks it.
Routine GameGoldMoveView::Wait() {
  engine::Tweens& tweens = GetWorld().tweens;
  Object().transform.SetLocalScale(glm::vec3(0));
  tweens.Scale(Object(), glm::vec3(1), .4f).Easing(Ease::BackOut);
  tweens.MoveLocalAxis(Object(), 1, GetTransform().LocalPosition().y + 14, .9f)
      .Easing(Ease::SineInOut)
      .Repeat(0, engine::Loop::BackAndForth);
  co_await engine::Seconds{2.7f};
  for (int i = 0; i < 2; ++i) {
    tweens.Scale(Object(), glm::vec3(1.25f), .15f).Repeat(4, engine::Loop::BackAndForth);
    co_await engine::Seconds{2};
  }
  FlyToTarget();
}

void GameGoldMoveView::FlyToTarget() {
  if (isPlaingAni || !target_) return;
  isPlaingAni = true;
  waiting_.Stop();
  constexpr float seconds = .8f;
  engine::Tweens& tweens = GetWorld().tweens;
  tweens.Cancel(Object());
  const glm::vec3 from = GetTransform().Position(), to = target_->transform.Position(), way = to - from;
  const glm::vec3 aside = glm::vec3(way.y, -way.x, 0) * .3f;
  audio_->PlaySound(studio::PavoAudioID::Button_Click_06, false);
  tweens.Scale(Object(), glm::vec3(.48f), seconds);
  tweens.MoveAlong(Object(), {from, from + way * .3f + aside, from + way * .7f + aside, to}, seconds)
      .Easing(Ease::QuadInOut)
      .Then([this] {
        goldFlyToScoreBarFinishSignal->Dispatch(value_);
        Object().Destroy();
      });
}

void GameGoldMoveView::OnDrag(const engine::PointerEvent& event) {
  for (auto* star : Object().Parent()->FindAll<GameGoldMoveView>()) {
    const auto place = GetWorld().interface->ToLocal(star->Object(), event.position);
    if (place && star->Object().GetPane()->Area().Contains(*place)) star->FlyToTarget();
  }
}

// ---------------------------------------------------------------- where they come from

void GameGenerateStarView::AddListeners() {
  GameView::AddListeners();
  requests_ = generateStarSingal->Connect(this, [this](int count, int value) {
    if (allValue >= GoldScoreBarView::MAX_VALUE) return;
    allValue += value;
    StartRoutine(GenerateArrayStar(Share(value, std::min(count, static_cast<int>(starRange.size())))));
  });
}

// Equal shares; else the last star has what is left.
std::vector<int> GameGenerateStarView::Share(int value, int count) {
  if (count <= 0) return {};
  if (value % count == 0) return std::vector(count, value / count);
  std::vector<int> values(count, value / (count - 1));
  values.back() = value % (count - 1);
  return values;
}

Routine GameGenerateStarView::GenerateArrayStar(std::vector<int> values) {
  for (std::size_t i = 0; i < values.size(); ++i) {
    SceneObject& made = star->Instantiate(&Object());
    made.GetPane()->SetAnchoredPosition({random_->Float(starRange[i].x, starRange[i].y), 0});
    made.Get<GameGoldMoveView>()->Begin(values[i], target);
    audio_->PlaySound(studio::PavoAudioID::Button_Click_05, false);
    co_await engine::Seconds{random_->Float(.4f, .61f)};
  }
}

// ---------------------------------------------------------------- where they go

void GoldScoreBarView::AddListeners() {
  GameView::AddListeners();
  arriving_ = arrivals_->Connect(this, &GoldScoreBarView::setValue);
  resetting_ = resets_->Connect(this, [this] {
    GetWorld().tweens.Cancel(filling_);
    Show(static_cast<float>(value = 0));
  });
}

void GoldScoreBarView::setValue(int add) {
  engine::Tweens& tweens = GetWorld().tweens;
  TargetGold->transform.SetLocalScale(glm::vec3(1));
  tweens.Cancel(*TargetGold);
  tweens.Scale(*TargetGold, glm::vec3(1.3f), .1f).Repeat(2, engine::Loop::BackAndForth);
  if (value == MAX_VALUE) return;
  value = std::min(value + add, MAX_VALUE);
  tweens.Cancel(filling_);
  filling_ = tweens
                 .Change<float>(Object(), Progress->Value(), static_cast<float>(value) / MAX_VALUE, .4f,
                                [this](float share) { Show(share); })
                 .Then([this] {
                   if (value == MAX_VALUE) finishedStarCompleteSignal->Dispatch();
                 });
}

void GoldScoreBarView::Show(float share) {
  Progress->Set(share);
  TextScore->text = fmt::format("{}/{}", std::lround(share * MAX_VALUE), MAX_VALUE);
}

}  // namespace game
