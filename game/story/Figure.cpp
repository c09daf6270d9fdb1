#include "game/story/Figure.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "game/story/Dialog.h"
#include "studio/people/Gaze.h"
#include "studio/people/PoseCycle.h"

namespace game {

using studio::PZAnimationData;

void StoryFigure::Show(const PavoStoryDialogDataModel& who) {
  constexpr glm::vec3 outOfSight{0, -200, 0};
  constexpr float apart = 20;  // metres, so that nobody is in the other's picture
  movement_ = who.animationName;
  if (role_ && who_ == who.headIcon) return;
  if (place_) place_->Destroy();
  who_ = who.headIcon;
  place_ = GetWorld().AddObject("StoryFigure");
  place_->transform.SetPosition(outOfSight + glm::vec3(apart * static_cast<float>(who.side), 0, 0));
  role_ = people_->Make(who_, *place_);
  if (!role_) return LogError("there is nobody like {}", who_);
  role_->Animation().SetAnimatorController(who.npcModelName.empty() ? "StoryAnimator" : "StoryAnimator_man");
  role_->Animation().SetAnimationData(std::make_shared<studio::PoseCycle>(
      *random_, studio::PoseCycle::Names{"standby_01"}, studio::PoseCycle::Names{"standby_01"}));
  role_->Animation().animator().Object().Get<studio::Gaze>()->SetEnabled(false);  // for whom she talks to
  role_->Animation().Play("standby_01");
  role_->Animation().animator().Evaluate(0);
  if (who.hasPhone) TakePhone();
  Film();
}

void StoryFigure::Film() {
  const PortraitFrame wholeFigure{.above = -.52f, .size = 1, .turn = turn};
  const glm::vec2 size = picture->Object().GetPane()->Size();
  const auto film =
      std::make_shared<engine::RenderTexture>(static_cast<int>(size.x * 1.5f), static_cast<int>(size.y * 1.5f));
  engine::Camera& camera = place_->AddChild("Camera").Add<engine::Camera>();

  wholeFigure.Aim(camera, *role_);
  camera.background = {.45f, .35f, .45f, 0};  // edges mix with it
  camera.target = film;
  picture->sprite = std::make_shared<engine::Sprite>(film);
}

void StoryFigure::TakePhone() {
  iphone_ = phone->Instantiate(&role_->Object());
  iphone_->SetLayerOfAll(ChallengCharacterImageGraber::layer);
  role_->Body().Bind(*iphone_);
  role_->Animation().Play({.AnimName = movement_ + "02", .mWrapMode = engine::WrapMode::Loop});
}

void StoryFigure::Speak() {
  if (!role_ || movement_.empty()) return;
  if (!iphone_) return role_->Animation().Play(movement_);
  role_->Animation().PlayList(
      {{.AnimName = movement_ + "01"}, {.AnimName = movement_ + "02", .mWrapMode = engine::WrapMode::Loop}});
}

void StoryFigure::HangUp() {
  if (role_ && iphone_)
    role_->Animation().Play({.AnimName = movement_ + "04", .mWrapMode = engine::WrapMode::ClampForever});
}

// On the lower edge of the window, and inside it once her bubble is there.
void StoryFigure::OnLateUpdate(float) {
  constexpr float breadth = 300;  // of herself and her gestures; her picture is wider
  const SceneObject& bubble = *Object().Parent();
  const glm::vec2 window = bubble.Parent()->GetPane()->Size();
  const float edge = (window.x - breadth) / 2, height = Object().GetPane()->Size().y;
  GetTransform().SetLocalPosition(
      {std::clamp(rest + aside, -edge, edge) - rest, (height - window.y) / 2 - bubble.transform.LocalPosition().y, 0});
}

void StoryFigure::OnDestroy() {
  GameView::OnDestroy();
  if (place_) place_->Destroy();
}

}  // namespace game
