// Shows pictures for as long as its queue has work, each for its time at least, and blends one into the next. It is
// started by whoever gives it that work.
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/kernel/Tasks.h"
#include "framework/util/Cameras.h"

namespace framework {

class SplashScreen : public TaskQueue {
 public:
  struct SplashScreenSegment {
    std::shared_ptr<engine::Sprite> sprite;
    float delay = 0;  // seconds
    FIELDS(SplashScreenSegment, sprite, delay)
  };
  // The effect gets the picture before as "_tex1" and the seconds "_now", which run from "_startTime" to "_endTime".
  struct Transition {
    std::shared_ptr<engine::Material> effect;
    float duration = 2;
    FIELDS(Transition, effect, duration)
  };
  std::vector<SplashScreenSegment> segments;
  bool cyclic = false;  // begins again after the last, which else stays
  bool autoFit = true;  // each picture is as high as the window, if it is wide enough
  Transition transition;
  FIELDS_AFTER(TaskQueue, SplashScreen, segments, cyclic, autoFit, transition)

  Event<> Done;  // the work is done and the last picture has had its time

  void ManualStart() override;

 protected:
  void OnStart() override {}
  void OnUpdate(float seconds) override;

 private:
  void PrepareCamera();
  Routine ShowSplashScreen();
  float SetSprite(const SplashScreenSegment& segment);  // seconds it has to stay

  Ref<engine::Camera> camera_;
  Ref<engine::SpriteRenderer> renderer_;
  std::unique_ptr<CaptureCamera> capture_;
  Ref<ShaderProcessor> processor_;
  double switchTime_ = 0;
};

}  // namespace framework
