// What developers have switched in this run.
#pragma once

namespace studio {

struct PavoDebugSettingsData {
  bool IsSkipInterstitialEnabled = false;  // no ads between scenes
};

}  // namespace studio
