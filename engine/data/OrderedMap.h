// A map that keeps the order in which keys were first added, also through save and load. Values stay where they are
// until they are erased.
#pragma once

#include <initializer_list>
#include <list>
#include <unordered_map>
#include <utility>

namespace engine {

template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<const Key, Value>;
  using Entries = std::list<Entry>;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
  }
  OrderedMap(const OrderedMap& other) : entries_(other.entries_) { Index(); }
  OrderedMap(OrderedMap&& other) noexcept = default;
  OrderedMap& operator=(OrderedMap other) noexcept {
    std::swap(entries_, other.entries_);  // list nodes stay in place, so both indexes stay right
    std::swap(places_, other.places_);
    return *this;
  }

  Value& operator[](const Key& key) {
    if (const auto found = places_.find(key); found != places_.end()) return found->second->second;
    entries_.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::tuple<>());
    places_.emplace(key, std::prev(entries_.end()));
    return entries_.back().second;
  }
  Value* Find(const Key& key) {
    const auto found = places_.find(key);
    return found == places_.end() ? nullptr : &found->second->second;
  }
  const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Has(const Key& key) const { return places_.contains(key); }
  bool Erase(const Key& key) {
    const auto found = places_.find(key);
    if (found == places_.end()) return false;
    entries_.erase(found->second);
    places_.erase(found);
    return true;
  }
  void Clear() {
    entries_.clear();
    places_.clear();
  }
  std::size_t Size() const { return entries_.size(); }
  bool IsEmpty() const { return entries_.empty(); }

  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }
  bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

 private:
  void Index() {
    for (iterator at = entries_.begin(); at != entries_.end(); ++at) places_.emplace(at->first, at);
  }
  Entries entries_;
  std::unordered_map<Key, iterator> places_;
};

}  // namespace engine
