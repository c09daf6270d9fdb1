#include "game/map/Decorations.h"

#include <SDL_keycode.h>

#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "engine/ui/UiTweens.h"
#include "framework/util/Collections.h"

namespace game {

using engine::Picture;
using engine::Seconds;

// ---------------------------------------------------------------- day and night

void MapUIStateControl::OnStart() {
  GameView::OnStart();
  CheckMapState();
}

void MapUIStateControl::OnUpdate(float) {
  if (GetWorld().machine.developer) ListenToKeys();
  CheckMapState();
}

void MapUIStateControl::ListenToKeys() {
  struct Look {
    int key;
    bool night, passes;
  };
  constexpr Look looks[] = {{SDLK_q, false, true}, {SDLK_a, false, false}, {SDLK_w, true, true}, {SDLK_s, true, false}};
  for (const auto& [key, night, passes] : looks) {
    if (isPlayAnimation || !GetWorld().machine.input->IsPressed(key)) continue;
    chosen_ = night;
    passes ? (void)StartRoutine(PlayAnimation(night)) : Apply(night);
  }
}

void MapUIStateControl::CheckMapState() {
  if (isPlayAnimation) return;
  const engine::CalendarFields now = clock_->Local().Fields();
  const bool night = chosen_.value_or(now.hour < 7 || now.hour >= 19);
  if (night == isNight) return;
  const bool changesNow = now.minute == 0 && now.second == 0;
  if (changesNow)
    StartRoutine(PlayAnimation(night));
  else
    Apply(night);
}

void MapUIStateControl::Apply(bool night) {
  isNight = night;
  const auto pictures = Object().FindAll<Picture>(engine::Search::All);
  for (const Drawing& drawing : drawings) {
    const auto day = GetWorld().assets->Load<engine::Sprite>(drawing.day);
    const auto dark = GetWorld().assets->Load<engine::Sprite>(drawing.night);
    for (Picture* picture : pictures)
      if (picture->sprite == (night ? day : dark)) picture->sprite = night ? dark : day;
  }
}

Routine MapUIStateControl::PlayAnimation(bool night) {
  constexpr float half = 2.5f;
  isPlayAnimation = true;
  engine::Fade(*dusk, 1, half);
  co_await Seconds{half};
  Apply(night);
  engine::Fade(*dusk, 0, half);
  co_await Seconds{half};
  isPlayAnimation = false;
}

// ---------------------------------------------------------------- people and cars

// True when it has left the street, and comes in again at the other end.
static bool GoOn(SceneObject& object, float way, float length) {
  constexpr float outside = 200;
  engine::Pane& pane = *object.GetPane();
  glm::vec2 at = pane.AnchoredPosition() + glm::vec2(way, 0);
  const bool left = at.x < -outside || at.x > length + outside;
  if (left) at.x = way > 0 ? -outside : length + outside;
  pane.SetAnchoredPosition(at);
  return left;
}

void MapPeopleWalkAimation::OnStart() {
  random_ = *GetWorld().machine.random;
  random_.Seed(random_.FreshSeed() +
               static_cast<std::uint32_t>(static_cast<int>(Object().GetPane()->AnchoredPosition().x)));
  BecomeSomebody();
}

void MapPeopleWalkAimation::OnUpdate(float seconds) {
  if (GoOn(Object(), speed * seconds, length)) BecomeSomebody();
}

void MapPeopleWalkAimation::BecomeSomebody() {
  for (const Look& look : looks) {
    const auto& chosen = framework::GetRandomItem(look.oneOf, random_);
    for (const Ref<Picture>& drawing : look.oneOf) drawing->Object().SetActive(drawing == chosen);
    chosen->color = framework::GetRandomItem(look.colors, random_);
  }
}

void CarAnimationControl::OnUpdate(float seconds) {
  constexpr float racing = 5;
  if (autoMove && GoOn(Object(), speed * (isClick ? racing : 1) * seconds, length)) isClick = false;
}

void CarAnimationControl::OnClick() {
  PavoUINormalButton::OnClick();
  if (!isClick) StartRoutine(PlayCarAnimation());
}

Routine CarAnimationControl::PlayCarAnimation() {
  isClick = true;
  autoMove = false;
  co_await Seconds{0.117f};
  autoMove = true;
}

// ---------------------------------------------------------------- the studio's doors

void NavigationItemAnimationControl::OnEnable() {
  engine::Tweens& tweens = GetWorld().tweens;
  float delay = 0;
  for (const auto& button : buttons) {
    tweens.Cancel(*button);
    button->transform.SetLocalScale(glm::vec3(0));
    tweens.Scale(*button, glm::vec3(1), 0.3f).Easing(engine::Ease::BackOut).Delay(delay);
    delay += 0.1f;
  }
}

void AddDecorations(World& world) {
  world.types.Add<CarAnimationControl, MapPeopleWalkAimation, MapUIStateControl, NavigationItemAnimationControl>();
}

}  // namespace game
