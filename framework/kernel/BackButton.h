// The back key goes to those who listen, the newest first, until one of them has handled it.
#pragma once

#include <vector>

#include "framework/kernel/Services.h"
#include "framework/kernel/Views.h"
#include "framework/online/Publishing.h"

namespace framework {

class IBackButtonListener {
 public:
  virtual ~IBackButtonListener() = default;
  virtual bool HandleBackButtonPress() = 0;  // true when that was it
};

class IBackButtonService : public IService {
 public:
  // Listeners that are destroyed leave by themselves.
  virtual void AddListener(IBackButtonListener& listener) {}
  virtual void RemoveListener(IBackButtonListener& listener) {}
  virtual void DefaultBackButtonAction() {}  // for listeners that would leave the game
};

class BackButtonService : public MainView, public IBackButtonService {
 public:
  void AddListener(IBackButtonListener& listener) override { listeners_.push_back(listener); }
  void RemoveListener(IBackButtonListener& listener) override;
  void DefaultBackButtonAction() override;  // ends the game

 protected:
  void OnUpdate(float seconds) override;

 private:
  void NotifyListeners();

  Inject<IWexoCoreServices> wexoCoreServices_;
  std::vector<Ref<IBackButtonListener>> listeners_;
};

}  // namespace framework
