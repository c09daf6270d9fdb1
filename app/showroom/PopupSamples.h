// Opens popups of each kind: from a button of a scene, and on the popup "GamePopups/Samples" from its own buttons.
#pragma once

#include "engine/device/Device.h"
#include "framework/scene/GeneralDialog.h"

namespace app {

class PopupSamples : public framework::BaseModalView {
 public:
  void Open();
  void ShowDialog();
  void QueueThree();  // they wait until all others have closed
  void ShowAbove();   // this one stays in sight
  void ShowAlert();
  void AskPermission();
  void ShowToast();
  OPERATIONS(PopupSamples, Open, ShowDialog, QueueThree, ShowAbove, ShowAlert, AskPermission, ShowToast)

 private:
  engine::Inject<framework::IModalityManager> modals_;
  engine::Inject<framework::IGeneralDialogService> dialogs_;
  engine::Inject<engine::Device> device_;
};

}  // namespace app
