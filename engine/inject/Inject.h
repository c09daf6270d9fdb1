// `Inject<Wallet> wallet;` as a member of a component or of a class that a context makes is filled by that context:
// nothing else has to be written. It holds its object, so nothing vanishes under a user whose context has ended.
#pragma once

#include <cassert>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {

class Context;

class InjectSlot {
 public:
  using List = std::vector<InjectSlot*>;

  // Constructs an object and gathers the slots among its members.
  template <class Make>
  static auto Gather(List& slots, Make make) {
    List* outer = std::exchange(gathering_, &slots);
    try {
      auto made = make();
      gathering_ = outer;
      for ([[maybe_unused]] InjectSlot* slot : slots) assert(Within(slot, *made) && "Inject<> is a member, no local");
      return made;
    } catch (...) {
      gathering_ = outer;
      throw;
    }
  }

  InjectSlot(const InjectSlot&) = delete;
  InjectSlot& operator=(const InjectSlot&) = delete;
  virtual void Fill(Context& context) = 0;
  virtual void Empty() = 0;
  virtual bool Holds(const std::shared_ptr<void>& object) const = 0;

 protected:
  InjectSlot() {
    assert(gathering_ && "Inject<> works in components and in classes that a context makes");
    gathering_->push_back(this);
  }
  ~InjectSlot() = default;

 private:
  template <class T>
  static bool Within(const InjectSlot* slot, const T& object) {
    const auto at = reinterpret_cast<const char*>(slot), begin = reinterpret_cast<const char*>(&object);
    return at >= begin && at < begin + sizeof(T);
  }
  static inline List* gathering_ = nullptr;
};

template <class T>
class Inject final : public InjectSlot {
 public:
  Inject() = default;
  explicit Inject(std::string name) : name_(std::move(name)) {}

  T* Get() const { return lender_.IsFreed() ? nullptr : value_.get(); }
  T* operator->() const {
    T* value = Get();
    if (!value) ThrowMissing(__PRETTY_FUNCTION__);  // is the type bound?
    return value;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  const std::shared_ptr<T>& Share() const { return value_; }

 private:
  void Fill(Context& context) override;  // in Context.h
  void Empty() override { value_.reset(); }
  bool Holds(const std::shared_ptr<void>& object) const override {  // perhaps as another type
    return !value_.owner_before(object) && !object.owner_before(value_);
  }
  std::string name_;
  std::shared_ptr<T> value_;
  LifeSign lender_;  // of a value that is only borrowed
};

}  // namespace engine

#include "engine/inject/Context.h"
