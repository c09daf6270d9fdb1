// What stands in for the publisher's plugin in development builds.
#pragma once

#include <functional>
#include <string>

#include "framework/kernel/Fwd.h"

namespace framework {

// Ads have no window of their own: the interface listens and draws a panel. Without a listener they count as watched.
struct AdPanels {
  using Reply = std::function<void(bool watched)>;
  Event<const std::string& /*location*/, const Reply&> Asked;
};

void BindPluginStandIn(Context& main);

}  // namespace framework
