#include "framework/online/publishing/Banners.h"

#include "engine/object/Pane.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace framework {

void WexoBannerAdsProvider::PostConstruct() {
  status_ = banners_->StatusEvent.Connect([this](float height) { OnStatus(height); });
}

engine::Task<> WexoBannerAdsProvider::Show() {
  engine::Log("WexoBannerAdsProvider: showing banner ads");
  const engine::Task<> promise = showBannersPromise_;
  banners_->Show();
  return promise;
}

engine::Task<> WexoBannerAdsProvider::Hide() {
  engine::Log("WexoBannerAdsProvider: hiding banner ads");
  const engine::Task<> promise = hideBannersPromise_;
  isHiding_ = true;
  banners_->Hide();
  return promise;
}

float WexoBannerAdsProvider::GetAdHeightInPercentage() const {
  return height_ / engine::Canvas::height;
}

// Banners that the game itself has hidden can come back; those that ended by themselves have nothing to show.
void WexoBannerAdsProvider::OnStatus(float height) {
  const bool wasShowing = IsShowing();
  height_ = std::max(height, 0.f);
  if (IsShowing() && !wasShowing) bannerAdsWillDisplaySignal_->Dispatch();
  isActive_ = IsShowing() || std::exchange(isHiding_, false);
  std::exchange(IsShowing() ? showBannersPromise_ : hideBannersPromise_, {}).Resolve();
  IsShowing() ? bannerAdsShownSignal_->Dispatch() : bannerAdsHiddenSignal_->Dispatch();
  if (wasShowing && !IsShowing()) bannerAdsClosedSignal_->Dispatch();
}

void ShowBannersCommand::Execute() {
  engine::Log("ShowBannersCommand - Banners Active: {}", bannerAds_->IsActive() ? "True" : "False");
  if (bannerAds_->IsActive()) bannerAds_->Show();
}

void AdjustToBannersHeightView::OnRegister() {
  originalY_ = Object().GetPane()->AnchoredPosition().y;
  MainView::OnRegister();
  Place();
}

void AdjustToBannersHeightView::AddListeners() {
  shown_ = bannerAdsShownSignal_->Connect(this, &AdjustToBannersHeightView::Place);
  hidden_ = bannerAdsHiddenSignal_->Connect(this, &AdjustToBannersHeightView::Place);
}

void AdjustToBannersHeightView::Place() {
  engine::Pane& pane = *Object().GetPane();
  const float lift = bannerAds_->IsShowing() ? bannerAds_->GetAdHeight() : 0;
  pane.SetAnchoredPosition({pane.AnchoredPosition().x, originalY_ + lift});
}

}  // namespace framework
