/*
 * Shows samples of popups through three injected services: modals_ for a whole popup, dialogs_ for
 * dialogs made from data, device_ for alerts, permissions and toasts. The dialogs vary in their
 * data and in the flags given to Show, which decide how they stand to those already open. Alerts
 * and permission requests answer later through a callback, which then reports by toast.
 */
#include "app/showroom/PopupSamples.h"

namespace app {

using framework::AppModalHandle;
using framework::GeneralDialogData;
using framework::IModalMaskType;

void PopupSamples::Open() {
  modals_->Add(std::make_shared<AppModalHandle>("GamePopups/Samples", IModalMaskType::CloseOnOutSideTap), true, false);
}

void PopupSamples::ShowDialog() {
  // Fields that are not named here keep the defaults of GeneralDialogData.
  const GeneralDialogData data{.title = "A new dress",
                               .message = "Do you want to keep it in your wardrobe? It can be changed later.",
                               .imageTemplate = "GamePopups/NewDress",
                               .buttons = {{"Keep it"}, {"Throw away"}}};
  dialogs_->Show(data, true, false, false);
}

void PopupSamples::QueueThree() {
  // Three different layouts: no buttons named, a long message over two buttons, and an empty title
  // without a close button.
  const GeneralDialogData all[] = {
      {.title = "First", .message = "One after the other, please."},
      {.title = "The second has much to say",
       .message =
           "The server has not answered for a while. Everything that you have sewn so far is safe, and your shows "
           "go on; only the rankings of the other labels have to wait.",
       .buttons = {{"Try again"}, {"Go on without the server"}}},
      {.title = "", .message = "The third has no title.", .hasCloseButton = false, .buttons = {{"Good"}}},
  };
  // Handed over in the order in which they are to appear. The array ends with this call, so a
  // dialog that waits cannot rely on it.
  for (const GeneralDialogData& data : all) dialogs_->Show(data, false, true, false);
}

void PopupSamples::ShowAbove() {
  dialogs_->Show({.title = "Above", .message = "The other one waits below."}, true, true, true);
}

void PopupSamples::ShowAlert() {
  device_->ShowAlert({.title = "No connection",
                      .message = "The rankings cannot be reached. Your own shows go on as usual.",
                      .button = "Try again",
                      .otherButton = "Later"},
                     [this, self = engine::Ref(this)](engine::AlertAnswer answer) {
                       // The answer may come when this view is gone, so self is asked before
                       // device_ is reached through this. Whatever is not Button counts as later.
                       if (self)
                         device_->ShowToast(answer == engine::AlertAnswer::Button ? "Tried again" : "Later, then");
                     });
}

void PopupSamples::AskPermission() {
  // Android's own name for the permission; the answer is guarded by self just as for the alert.
  device_->RequestPermission("android.permission.CAMERA", [this, self = engine::Ref(this)](bool granted) {
    if (self) device_->ShowToast(granted ? "The camera is ready" : "No pictures, then");
  });
}

void PopupSamples::ShowToast() {
  device_->ShowToast("Your dress is in the wardrobe");
}

}  // namespace app
