// The component of the scene "Start" that sets everything going: it lets the steps on its object and below prepare what
// must be there first, starts the kernel and then asks for the opening scene. A SplashScreen beside it is shown
// meanwhile, and a bar how far the start is.
#pragma once

#include <string>

#include "engine/data/Record.h"
#include "engine/object/Component.h"
#include "engine/ui/Slider.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// A component that has something to do before the kernel starts. It raises Done once, perhaps frames later; a false
// ends the game.
class IApplicationPreInit {
 public:
  virtual ~IApplicationPreInit() = default;
  virtual void Init() = 0;
  Event<bool> Done;
};

class GameInitializer : public Component {
 public:
  std::string openingScene = "MainMenu";
  Ref<engine::Slider> progressBar;  // the pictures stay until it is full
  FIELDS(GameInitializer, openingScene, progressBar)

 protected:
  void OnStart() override;
  void OnUpdate(float seconds) override;

 private:
  void Report(bool success);
  void StartKernel();

  Ref<GameApplication> kernel_;
  int waitingFor_ = 0;
  bool allDone_ = true;
};

}  // namespace framework
