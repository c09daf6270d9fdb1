#include "framework/online/PublisherPlugin.h"

#include "engine/inject/Context.h"
#include "framework/online/AdPanel.h"

namespace framework {

void BindPublisherPlugin(Context& main) {
  main.BindShared<QVPCore, QVPAnalytics, QVPInterstitials, QVPCrossPromotion, QVPPromotion, QVPRewardedAds,
                  QVPPrivacySettings, QVPRateUs, QVPSocial, QVPCrashTool>();
#ifdef SPOOL_DEVELOPMENT
  BindPluginStandIn(main);
#endif
}

}  // namespace framework
