// Tells how often the game was started and how long it was played.
#pragma once

#include "engine/ui/Text.h"
#include "framework/kernel/Views.h"
#include "studio/core/GlobalData.h"

namespace app {

class PlayRecord : public framework::GameView {
 public:
  engine::Ref<engine::Text> text;
  FIELDS(PlayRecord, text)

 protected:
  void OnUpdate(float) override {
    if (text && record_) text->text = fmt::format("Run {} · {} min", record_->SessionNumber(), record_->GameDuration());
  }

 private:
  engine::Inject<studio::PavoGlobalRecordModel> record_;
};

}  // namespace app
