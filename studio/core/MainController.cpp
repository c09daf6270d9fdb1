#include "studio/core/MainController.h"

namespace studio {

void PavoMainController::OnStart() {
  GameView::OnStart();
  audio_->SetIsOn(true);
  StartRoutine(RecodeGameDuration(record_.Share()));
  record_->SetSessionNumber(record_->SessionNumber() + 1);
}

}  // namespace studio
