// The studio's main controller: stands below the kernel for the whole run, from the template "PavoMainController".
#pragma once

#include "framework/kernel/Views.h"
#include "studio/core/Audio.h"
#include "studio/core/GlobalData.h"

namespace studio {

class PavoMainController : public framework::GameView {
 protected:
  void OnStart() override;

 private:
  Inject<PavoAudio> audio_;
  Inject<PavoGlobalRecordModel> record_;
};

}  // namespace studio
