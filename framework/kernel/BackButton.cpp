#include "framework/kernel/BackButton.h"

#include "engine/frame/World.h"
#include "engine/input/Input.h"

namespace framework {

void BackButtonService::RemoveListener(IBackButtonListener& listener) {
  const auto found = std::ranges::find_if(listeners_, [&](const auto& each) { return each == &listener; });
  if (found != listeners_.end()) listeners_.erase(found);
}

void BackButtonService::DefaultBackButtonAction() {
  GetWorld().machine.quit();
}

void BackButtonService::OnUpdate(float) {
  if (!GetWorld().machine.input->IsBackReleased()) return;
  if (wexoCoreServices_ && wexoCoreServices_->OnBackPressed()) return;
  NotifyListeners();
}

void BackButtonService::NotifyListeners() {
  std::erase_if(listeners_, [](const auto& listener) { return !listener; });
  // Whoever is asked may remove itself and others; those are then no longer asked.
  for (const auto& listener : std::vector(listeners_.rbegin(), listeners_.rend())) {
    const bool listens = listener && std::ranges::find(listeners_, listener) != listeners_.end();
    if (listens && listener->HandleBackButtonPress()) return;
  }
}

}  // namespace framework
