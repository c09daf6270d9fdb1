// What stands ready for the game although no player meets it yet, a row each: ./play --scene Workbench.
#pragma once

#include "engine/device/Device.h"
#include "engine/input/Gestures.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/shell/Boot.h"
#include "studio/core/Buttons.h"
#include "studio/core/Localization.h"
#include "studio/core/MainController.h"
#include "studio/tools/Following.h"
#include "studio/tools/Levels.h"
#include "studio/ui/Panels.h"

namespace app {

struct WorkbenchState {
  engine::OrderedMap<std::string, studio::PavoNumericalData> dataDic;
  FIELDS(WorkbenchState, dataDic)
  static constexpr std::string_view GetStateName() { return "WorkbenchState"; }
};
class WorkbenchStateModel : public studio::PavoNumericalStateModel<WorkbenchState> {};

class Workbench : public framework::GameView {
 public:
  studio::PavoNumericalLevelConfigData levels;  // the table
  engine::Ref<engine::Slider> levelBar;
  engine::Ref<game::FirstSceneManager> loader;
  engine::Ref<engine::Toggle> notch;
  engine::Ref<engine::SceneObject> notchPicture;
  engine::Ref<engine::Text> reminder;
  engine::Ref<studio::PavoUIProgressView> bar;
  engine::Ref<studio::PavoSceneObjectFollow> camera;
  FIELDS(Workbench, levels, levelBar, loader, notch, notchPicture, reminder, bar, camera)
  OPERATIONS(Workbench, More, Less, Fetch, PretendNotch, Remind, AskForStars, FillBar, LookAgain)

  void More() { Count(amounts_->Increase(points, 7)); }
  void Less() { Count(amounts_->Decrease(points, 7)); }
  void Fetch();
  void PretendNotch();
  void Remind();
  void AskForStars();
  void FillBar() { bar->SetValue(bar->GetValue() < 1 ? bar->GetValue() + 0.25f : 0, true); }
  void LookAgain() { camera->ReturnInitPosition(); }

 private:
  static constexpr const char* points = "points";
  void OnStart() override;
  void OnDestroy() override;
  void Count(int applied);
  void Turn(const engine::Gesture& gesture);

  engine::Inject<WorkbenchStateModel> amounts_;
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
