// References to what may be destroyed at any time. A Ref reads as null from that moment on, though the memory is
// freed later. It works for interfaces too, since it keeps the life sign of the object behind them.
#pragma once

#include <type_traits>
#include <utility>

namespace engine {

// Ends the hook, listener or routine that has used what is not there, and no more than that.
[[noreturn]] void ThrowMissing(const char* where);

// Shared by an object and all that refer to it. The game has one thread, so plain counting serves.
class LifeSign {
 public:
  LifeSign() = default;
  LifeSign(const LifeSign& other) : state_(other.state_) { Hold(); }
  LifeSign(LifeSign&& other) noexcept : state_(std::exchange(other.state_, nullptr)) {}
  LifeSign& operator=(LifeSign other) noexcept {
    std::swap(state_, other.state_);
    return *this;
  }
  ~LifeSign() { Drop(); }

  static LifeSign Begin() {
    LifeSign sign;
    sign.state_ = new State;
    return sign;
  }
  bool Exists() const { return state_ != nullptr; }
  bool IsAlive() const { return state_ && state_->alive; }
  void End() {
    if (state_) state_->alive = false;
  }
  bool IsFreed() const { return state_ && state_->freed; }  // its memory too, which stays for a while after the end
  void Free() {
    if (state_) state_->freed = true;
    End();
  }

 private:
  struct State {
    int holders = 1;
    bool alive = true, freed = false;
  };
  void Hold() {
    if (state_) ++state_->holders;
  }
  void Drop() {
    if (state_ && --state_->holders == 0) delete state_;
  }
  State* state_ = nullptr;
};

// Whatever a Ref can point at.
class Alive {
 public:
  Alive() = default;
  Alive(const Alive&) {}
  Alive& operator=(const Alive&) { return *this; }
  virtual ~Alive() { sign_.Free(); }

  const LifeSign& Sign() const {
    if (!sign_.Exists()) sign_ = LifeSign::Begin();
    return sign_;
  }

 protected:
  // From here on every Ref reads null, and listeners of this owner are skipped.
  void EndLife() {
    Sign();
    sign_.End();
  }

 private:
  mutable LifeSign sign_;  // made when somebody first asks
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target) {
    if (target) sign_ = SignOf(*target);
  }
  Ref(T& target) : Ref(&target) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return sign_.IsAlive() ? target_ : nullptr; }
  T* operator->() const {
    if (!sign_.IsAlive()) ThrowMissing(__PRETTY_FUNCTION__);
    return target_;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  static const LifeSign& SignOf(const T& target) {
    if constexpr (std::is_base_of_v<Alive, T>) {
      return static_cast<const Alive&>(target).Sign();
    } else {
      return dynamic_cast<const Alive&>(target).Sign();
    }
  }
  T* target_ = nullptr;
  LifeSign sign_;
};

}  // namespace engine
