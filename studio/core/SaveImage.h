// Keeps a picture among the player's own.
//
//   saveImage->Dispatch(copy, [](bool saved) { ... });   // the file given goes there, so give a copy
#pragma once

#include "studio/core/DeviceAuthorization.h"
#include "studio/core/Localization.h"

namespace studio {

struct SaveImageSignal : engine::Signal<std::filesystem::path, std::function<void(bool saved)>> {};

class SaveImageCommand : public framework::GameCommand<std::filesystem::path, std::function<void(bool)>> {
 public:
  void Execute(std::filesystem::path ImagePath, std::function<void(bool)> endAction) override;

 private:
  void Save(const std::filesystem::path& ImagePath, bool isAllowed, const std::function<void(bool)>& endAction);

  Inject<AndroidAuthorizationBinding> permissions_;
  Inject<engine::Device> device_;
  Inject<PavoLocalization> texts_;
};

}  // namespace studio
