// Strips with ads at the lower edge of the screen, and what makes room for them. Nobody sees one unless the game has
// shown banners itself: the publisher's requests only bring back what was there before.
#pragma once

#include "framework/kernel/Views.h"
#include "framework/online/PublisherPlugin.h"
#include "framework/online/Publishing.h"

namespace framework {

struct BannerAdsShownSignal : engine::Signal<> {};
struct BannerAdsHiddenSignal : engine::Signal<> {};
struct BannerAdsWillDisplaySignal : engine::Signal<> {};
struct BannerAdsClosedSignal : engine::Signal<> {};
struct RequestBannersSignal : engine::Signal<> {};

class WexoBannerAdsProvider : public IBannerAds {
 public:
  void PostConstruct();
  bool IsActive() const override { return isActive_; }
  bool IsShowing() const override { return height_ > 0; }
  engine::Task<> Show() override;  // settles when one is there
  engine::Task<> Hide() override;
  float GetAdHeight() const override { return height_; }
  float GetAdHeightInPercentage() const override;

 private:
  void OnStatus(float height);

  Inject<QVPBanners> banners_;
  Inject<BannerAdsShownSignal> bannerAdsShownSignal_;
  Inject<BannerAdsHiddenSignal> bannerAdsHiddenSignal_;
  Inject<BannerAdsWillDisplaySignal> bannerAdsWillDisplaySignal_;
  Inject<BannerAdsClosedSignal> bannerAdsClosedSignal_;
  engine::Task<> showBannersPromise_, hideBannersPromise_;
  float height_ = 0;
  bool isActive_ = false, isHiding_ = false;
  Connection status_;
};

class ShowBannersCommand : public engine::Command<> {
 public:
  void Execute() override;

 private:
  Inject<IBannerAds> bannerAds_;
};

// Lifts its object while a banner lies below it.
class AdjustToBannersHeightView : public MainView {
 protected:
  void OnRegister() override;
  void AddListeners() override;

 private:
  void Place();

  Inject<IBannerAds> bannerAds_;
  Inject<BannerAdsShownSignal> bannerAdsShownSignal_;
  Inject<BannerAdsHiddenSignal> bannerAdsHiddenSignal_;
  float originalY_ = 0;
  Connection shown_, hidden_;
};

}  // namespace framework
