// A show that never ends: the model comes down the runway, does what the steps say, and comes again in her next look.
#pragma once

#include "app/showroom/Styling.h"
#include "engine/ui/Element.h"

namespace app {

class Runway : public engine::Component {
 public:
  struct Step {
    std::string state;  // of her animator
    float seconds = 1;
    float speed = 0;     // at which she walks, in metres a second
    bool slows = false;  // to a stand
    std::string sound;
    FIELDS(Step, state, seconds, speed, slows, sound)
  };
  engine::Ref<Styling> model;
  engine::Ref<engine::CanvasGroup> curtain;  // falls between two looks
  std::vector<Step> steps;
  FIELDS(Runway, model, curtain, steps)

 private:
  void OnStart() override;
  void OnUpdate(float seconds) override;
  void Begin(std::size_t step);
  void ComeAgain();

  std::size_t step_ = 0;
  float time_ = 0;  // within the step
  glm::vec3 start_{0};
};

}  // namespace app
