// What stands ready for the game although no player meets it yet, a row each: ./play --scene Workbench.
#pragma once

#include "engine/device/Device.h"
#include "engine/input/Gestures.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/diy/board/DrawingArea.h"
#include "game/films/VideoStore.h"
#include "game/player/Progress.h"
#include "game/shell/Boot.h"
#include "studio/core/Buttons.h"
#include "studio/core/Localization.h"
#include "studio/core/MainController.h"
#include "studio/tools/Following.h"
#include "studio/tools/Levels.h"
#include "studio/ui/Panels.h"

namespace app {

class Workbench : public framework::GameView {
 public:
  studio::PavoNumericalLevelNonFixedIntervalConfigData levels;  // the table
  engine::Ref<engine::Slider> levelBar;
  engine::Ref<game::FirstSceneManager> loader;
  engine::Ref<engine::Toggle> notch;
  engine::Ref<engine::SceneObject> notchPicture;
  engine::Ref<engine::Text> reminder;
  engine::Ref<studio::PavoUIProgressView> bar;
  engine::Ref<game::ProgressBarControl> stars;
  engine::Ref<engine::SceneObject> starsOver;
  engine::Ref<studio::PavoSceneObjectFollow> camera;
  engine::Ref<game::DrawingArea> scraps;
  engine::Ref<engine::RawPicture> copy;
  FIELDS(Workbench, levels, levelBar, loader, notch, notchPicture, reminder, bar, stars, starsOver, camera, scraps,
         copy)
  OPERATIONS(Workbench, More, Less, Fetch, PretendNotch, Remind, AskForStars, FillBar, LookAgain, Scatter, Copy)

  void More() { amounts_->Increase(points, 7), Count(); }
  void Less() { amounts_->Decrease(points, 7), Count(); }
  void Fetch();
  void PretendNotch();
  void Remind();
  void AskForStars();
  void FillBar();
  void LookAgain() { camera->ReturnInitPosition(); }
  void Scatter();
  void Copy();

 private:
  static constexpr const char* points = "points";
  void OnStart() override;
  void OnDestroy() override;
  void Count();
  void Turn(const engine::Gesture& gesture);

  engine::Inject<studio::PavoCurrencyStateModel> amounts_;
  engine::Inject<game::GameRankVideoStateModel> notes_;
  engine::Inject<studio::PavoMainController> controller_;
  engine::Inject<studio::PavoLocalization> texts_;
  engine::Inject<engine::Random> random_;
  engine::Inject<game::ProgressBarSignal> starsFilled_;
  std::shared_ptr<class OldPhone> phone_;  // stands in for the device
  engine::Connection gestures_, fetched_, filled_;
};

// Takes all that was ever saved, once the developer has said yes. Then the game has to be started anew.
class PavoResetButton : public studio::PavoUINormalButton {
 protected:
  void OnStart() override;
  void OnClick() override;

 private:
  void Reset();
  engine::Inject<engine::Device> device_;
  engine::Inject<framework::QVPreferences> preferences_;
};

void AddWorkbench(engine::World& world);

}  // namespace app
