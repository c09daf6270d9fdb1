#include "framework/online/publishing/RateUs.h"

namespace framework {

void ShowRateUsCommand::Execute() {
  Log("Execute");
  if (rateUsService_->ShouldShowRateUs())
    modalityManager_->Add(std::make_shared<AppModalHandle>("GamePopups/RateUsModal"), true, false);
}

void RateUsView::OnStart() {
  BaseModalView::OnStart();
  rateUsModel_->SetLastDisplayed(clock_->Local());
}

}  // namespace framework
