// What stands ready for the game although no player meets it yet, a row each: ./play --scene Workbench.
#pragma once

#include "engine/device/Device.h"
#include "engine/input/Gestures.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/diy/board/DrawingArea.h"
#include "game/films/VideoStore.h"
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
  engine::Ref<studio::PavoSceneObjectFollow> camera;
  engine::Ref<game::DrawingArea> scraps;
  engine::Ref<engine::RawPicture> copy;
  FIELDS(Workbench, levels, levelBar, loader, notch, notchPicture, reminder, bar, camera, scraps, copy)
  OPERATIONS(Workbench, More, Less, Fetch, PretendNotch, Remind, AskForStars, FillBar, LookAgain, Scatter, Copy)

  void More() { amounts_->Increase(points, 7), Count(); }
  void Less() { amounts_->Decrease(points, 7), Count(); }
  void Fetch();
  void PretendNotch();
  void Remind();
  void AskForStars();
  void FillBar() { bar->SetValue(bar->GetValue() < 1 ? bar->GetValue() + 0.25f : 0, true); }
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
  std::shared_ptr<engine::Device> device_;  // the real one, while another pretends
  engine::Connection gestures_, fetched_;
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
