#include "framework/kernel/SplashScreen.h"

#include "engine/draw/Graphics.h"
#include "engine/frame/World.h"
#include "framework/kernel/Logger.h"

namespace framework {

using CoreLogger::LogDebug;
using engine::Camera;

namespace {

// What the camera has to see of a picture that is as high as the window. In a narrow one it is smaller, so that three
// quarters of its width are in sight.
float HeightAround(glm::vec2 picture) {
  const engine::Window& screen = engine::Graphics::Get().Screen();
  return std::max(picture.y,
                  0.75f * picture.x * static_cast<float>(screen.Height()) / static_cast<float>(screen.Width()));
}

}  // namespace

void SplashScreen::ManualStart() {
  PrepareCamera();
  StartRoutine(ShowSplashScreen());
  TaskQueue::ManualStart();
}

void SplashScreen::PrepareCamera() {
  renderer_ = Object().GetOrAdd<engine::SpriteRenderer>();
  camera_ = Object().Parent() ? Object().Parent()->Find<Camera>() : nullptr;
  if (!camera_) camera_ = GetWorld().AddObject("Splash_Camera").Add<Camera>();
  camera_->orthographic = true;
  camera_->GetTransform().SetPosition({0, 0, -1});
  if (!transition.effect) return;
  capture_ = std::make_unique<CaptureCamera>(*camera_);
  processor_ = camera_->Object().GetOrAdd<ShaderProcessor>();
  processor_->material = std::make_shared<engine::Material>(*transition.effect);
  processor_->material->SetTexture("_tex1", capture_->Texture());
  processor_->material->SetFloat("_startTime", 0);
  processor_->material->SetFloat("_endTime", transition.duration);
  processor_->material->SetFloat("_now", transition.duration);
}

void SplashScreen::OnUpdate(float) {
  if (processor_ && switchTime_ > 0)
    processor_->material->SetFloat("_now", static_cast<float>(GetWorld().clock.Time() - switchTime_));
}

float SplashScreen::SetSprite(const SplashScreenSegment& segment) {
  if (renderer_->sprite == segment.sprite) return 0;
  if (capture_ && renderer_->sprite) {  // the first picture has none before it
    capture_->Capture();
    switchTime_ = GetWorld().clock.Time();
  }
  LogDebug("SplashScreen", "setting new sprite");
  renderer_->sprite = segment.sprite;
  if (autoFit) camera_->size = HeightAround(renderer_->Size()) / 2;
  return capture_ ? std::max(segment.delay, transition.duration) : segment.delay;
}

Routine SplashScreen::ShowSplashScreen() {
  LogDebug("SplashScreen", "starting with {0} sprites and {1} tasks...", segments.size(), Count());
  std::size_t next = 0, shown = 0;
  for (; Count() > 0; ++shown) {
    co_await engine::Seconds{segments.empty() ? 0 : SetSprite(segments[next])};
    if (next + 1 < segments.size()) {
      ++next;
    } else if (cyclic) {
      next = 0;
    }
  }
  LogDebug("SplashScreen", "done showing {0} sprites out of {1}", shown, segments.size());
  Done();
}

}  // namespace framework
