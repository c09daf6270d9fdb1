#include "studio/core/PluginManager.h"

#include "engine/assets/Assets.h"
#include "engine/device/Device.h"
#include "engine/device/Random.h"
#include "engine/frame/World.h"
#include "engine/ui/UiTweens.h"
#include "studio/core/MainController.h"

namespace studio {

CameraScale CameraScaleOf(const engine::Device& device) {
  const std::string model = device.Model();
  const auto has = [&](const char* part) { return model.find(part) != std::string::npos; };
  const bool front = has("Amazon KF") || has("KFJW"), back = has("Amazon KF") || has("Nexus 5X");
  const float usual = device.Platform() == engine::PlatformKind::Android ? -1 : 1;
  return {.frontX = front ? -usual : usual,
          .frontY = front ? -1.f : 1.f,
          .backX = back ? -1.f : 1.f,
          .backY = back ? -usual : usual};
}

void PavoPluginManager::OnCreate() {
  GetWorld().contexts.Find("game")->BindBorrowed(*this, engine::Reach::Shared);
  GameView::OnCreate();
}

void PavoPluginManager::ShowURL(const std::string& url) {
  device_->OpenPage(url);
}

engine::Task<bool> PavoPluginManager::ShowAlert(const std::string& title, const std::string& message,
                                                const std::string& buttonOne, const std::string& buttonTwo) {
  const engine::Task<bool> answer;
  device_->ShowAlert({.title = title, .message = message, .button = buttonOne, .otherButton = buttonTwo},
                     [answer](engine::AlertAnswer chosen) { answer.Resolve(chosen == engine::AlertAnswer::Button); });
  return answer;
}

void PavoPluginManager::OpenAppSettings() {
  device_->OpenSettings();
}

void PavoPluginManager::OnPause(bool paused) {
  if (paused && IsInjected()) requestGeneralLocalNotificationSignal->Dispatch();
}

// ---------------------------------------------------------------- the publisher's other games

// Each time that its screen comes back: what it did has ended with that.
void PavoMoreAppButton::OnEnable() {
  if (!mIconRawTexture) mIconRawTexture = Object().Find<engine::Picture>();
  Object().GetPane()->SetAnchoredPosition(hidePosVec);
  StartRoutine(ShowWhenReady());
  StartRoutine(TakeTurns());
}

void PavoMoreAppButton::OnClick() {
  PavoUINormalButton::OnClick();
  mainController->adsControl->showMoreApps();
}

void PavoMoreAppButton::OnMoreAppsButtonShowOrHide(bool show) {
  mIsNeedShow = show;
  if (!show) SlideTo(hidePosVec, engine::Ease::BackIn);
  if (show && isReady_) SlideTo(showPosVec, engine::Ease::ElasticOut);
}

void PavoMoreAppButton::SlideTo(glm::vec2 position, engine::Ease ease) {
  GetWorld().tweens.MoveAnchored(Object(), position, 0.5f).Easing(ease);
}

Routine PavoMoreAppButton::ShowWhenReady() {
  while (!mainController->adsControl->IsMoreAppsReady()) co_await engine::Seconds{1};
  isReady_ = true;
  OnMoreAppsButtonShowOrHide(mIsNeedShow);
}

Routine PavoMoreAppButton::TakeTurns() {
  std::vector<std::shared_ptr<engine::Sprite>> icons;
  for (int i = 0; i < iconNumLimit; ++i)
    if (auto icon = GetWorld().assets->Find<engine::Sprite>(iconPathPrefix + std::to_string(i))) icons.push_back(icon);
  if (icons.empty() || !mIconRawTexture) co_return LogError("there are no icons");
  engine::Random& random = *GetWorld().machine.random;
  mIconRawTexture->sprite = icons[random.Integer(0, static_cast<int>(icons.size()))];
  mIconRawTexture->color.a = 1;  // it may have been fading
  for (std::size_t next = 0;; next = (next + 1) % icons.size()) {
    constexpr float fade = 0.25f;
    co_await engine::Seconds{random.Float(2, 6)};
    engine::Fade(*mIconRawTexture, 0, fade);
    co_await engine::Seconds{fade};
    mIconRawTexture->sprite = icons[next];
    engine::Fade(*mIconRawTexture, 1, fade);
  }
}

}  // namespace studio
