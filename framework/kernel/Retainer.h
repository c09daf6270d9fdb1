// Callbacks that live as long as somebody wants them: the event only remembers them, and a retainer keeps them.
//
//   Retainer<Handler> mine;                  // a member of whoever listens
//   mine.Retain(handler), event.Add(handler);
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace framework {

template <class T>
class IRetainer {
 public:
  virtual ~IRetainer() = default;
  virtual void Retain(std::shared_ptr<T> object) = 0;  // for as long as it lives itself
};

template <class T = void>
class Retainer : public IRetainer<T> {
 public:
  void Retain(std::shared_ptr<T> object) override {
    if (std::ranges::find(objects_, object) == objects_.end()) objects_.push_back(std::move(object));
  }

 private:
  std::vector<std::shared_ptr<T>> objects_;
};

template <class Callback>
class WeakDelegateEvent {
 public:
  void Add(const std::shared_ptr<Callback>& callback) { callbacks_.push_back(callback); }
  void Remove(const std::shared_ptr<Callback>& callback) {
    std::erase_if(callbacks_, [&](const auto& each) { return each.lock() == callback; });
  }
  // Callbacks may come and go meanwhile; that counts from the next time on.
  template <class... Args>
  void Invoke(const Args&... args) {
    std::erase_if(callbacks_, [](const auto& each) { return each.expired(); });
    for (const auto& each : std::vector(callbacks_))
      if (const auto callback = each.lock()) (*callback)(args...);
  }

 private:
  std::vector<std::weak_ptr<Callback>> callbacks_;
};

}  // namespace framework
