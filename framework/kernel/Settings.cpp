#include "framework/kernel/Settings.h"

#include "engine/device/Log.h"

namespace framework {

void QVPreferences::Save() {
  try {
    store_->Save();
  } catch (const engine::Preferences::CannotStore& fault) {
    engine::LogException(fault);
  }
}

}  // namespace framework
