// The first module of all: the signals that every button shares.
#pragma once

#include "studio/core/Buttons.h"
#include "studio/core/Modules.h"

namespace studio {

class PavoUIBasicModule : public PavoModuleBase {
 protected:
  void InitSignals() override { Bind<PavoUIButtonClickSignal, PavoUIButtonTriggerClickSignal>(); }
  void CleanSignals() override { Unbind<PavoUIButtonClickSignal, PavoUIButtonTriggerClickSignal>(); }
};

}  // namespace studio
