// Bases of those that take part in the injected world: components (views) and commands.
//
//   class CoinBar : public GameView {
//     Inject<CoinChangeSignal> coinsChanged_;
//     Connection listening_;
//     void AddListeners() override { listening_ = coinsChanged_->Connect(this, &CoinBar::Show); }
//   };
#pragma once

#include <fmt/core.h>

#include "engine/device/Log.h"
#include "engine/inject/Command.h"
#include "engine/object/Component.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// Log lines that begin with the name of the class.
class Tagged {
 public:
  std::string Tag() const;

 protected:
  virtual ~Tagged() = default;
  template <class... Args>
  void Log(fmt::format_string<Args...> format, Args&&... args) const {
    engine::WriteLog(engine::LogLevel::Message, Tag() + ": " + fmt::format(format, std::forward<Args>(args)...));
  }
  template <class... Args>
  void LogError(fmt::format_string<Args...> format, Args&&... args) const {
    engine::WriteLog(engine::LogLevel::Error, Tag() + ": " + fmt::format(format, std::forward<Args>(args)...));
  }
};

// Injected from the game's context. Whoever overrides a hook of the component calls the base's first.
class GameView : public Component, public Tagged {
 public:
  std::string_view ContextName() const override { return "game"; }

 protected:
  virtual void OnRegister() { AddListeners(); }  // once, when it is injected
  virtual void AddListeners() {}
  virtual void RemoveListeners() {}  // for what ends with no Connection

  void OnCreate() override { Register(); }
  void OnStart() override { Register(); }
  void OnDestroy() override {
    if (registered_) RemoveListeners();
  }

 private:
  void Register() {
    if (IsInjected() && !std::exchange(registered_, true)) OnRegister();
  }
  bool registered_ = false;
};

// The same for the framework's own.
class MainView : public GameView {
 public:
  std::string_view ContextName() const override { return "main"; }
};

template <class... Args>
class GameCommand : public engine::Command<Args...>, public Tagged {};

}  // namespace framework
