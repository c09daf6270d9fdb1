#include "framework/online/publishing/AppShelf.h"

namespace framework {

void ShowAppShelfCommand::Execute() {
  Log("Attempting to show app shelf");
  if (!locationManager_->IsReady(ApplicationLocation::MoreApps))
    return engine::Warn("ShowAppShelfCommand - Will not show app shelf, location not ready");
  Retain();
  popupHandle_ = locationManager_->Get(ApplicationLocation::MoreApps);
  popupHandle_->Closed.Once(this, [this](const LocationResult&) {
    if (bannersWereShown_) requestBannersSignal_->Dispatch();
    Release();
  });
  popupHandle_->Open(
      [this](const LocationResult& result) {
        bannersWereShown_ = result.success && bannerAds_->IsActive() && bannerAds_->IsShowing();
        if (bannersWereShown_) bannerAds_->Hide();
      },
      -1);
}

}  // namespace framework
