// Settings whose changes others can follow. The nodes change as all do; whoever changes them tells what was done.
//
//   const auto show = std::make_shared<ObservableDataArray::Handler>(this, [this](auto&&...) { Show(); });
//   looks.Subscribe(show);          // until UnSubscribe(show), or UnSubscribe(this)
//   looks.Subscribe(shelf, show);   // for as long as the shelf keeps it
//   looks.InvokeHandlers(CollectionAction::Add, {look});
#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "framework/data/DataElement.h"
#include "framework/kernel/Retainer.h"

namespace framework {

enum class CollectionAction { Add, Move, Remove, Replace, Reset };

template <class Item>
struct CollectionChangedEventHandler {
  using Items = std::vector<Item>;
  using Operation = std::function<void(const DataElement& sender, CollectionAction action, const Items& oldItems,
                                       const Items& newItems)>;
  CollectionChangedEventHandler(const void* target, Operation operation)
      : target(target), operation(std::move(operation)) {}
  void operator()(const DataElement& sender, CollectionAction action, const Items& oldItems,
                  const Items& newItems) const {
    operation(sender, action, oldItems, newItems);
  }

  const void* target;  // whose operation it is
  Operation operation;
};

template <class Node, class Item>
class Observable : public Node {
 public:
  using Items = std::vector<Item>;
  using Handler = CollectionChangedEventHandler<Item>;
  using Node::Node;

  void Subscribe(std::shared_ptr<Handler> handler) {
    if (std::ranges::find(_handlers, handler) == _handlers.end()) _handlers.push_back(std::move(handler));
  }
  void Subscribe(IRetainer<Handler>& retainer, std::shared_ptr<Handler> handler) {
    _autoReleaseHandlers.Add(handler);
    retainer.Retain(std::move(handler));
  }
  void UnSubscribe(const std::shared_ptr<Handler>& handler) { std::erase(_handlers, handler); }
  void UnSubscribe(const void* target) {
    std::erase_if(_handlers, [target](const auto& handler) { return handler->target == target; });
  }

  // What a handler throws ends the round. Handlers may come and go meanwhile; that counts from the next round on.
  void InvokeHandlers(CollectionAction action, const Items& newItems, const Items& oldItems = {}) {
    for (const auto& handler : std::vector(_handlers)) (*handler)(*this, action, oldItems, newItems);
    _autoReleaseHandlers.Invoke(*this, action, oldItems, newItems);
  }

 private:
  std::vector<std::shared_ptr<Handler>> _handlers;
  WeakDelegateEvent<Handler> _autoReleaseHandlers;
};

using ObservableDataArray = Observable<DataArray, DataElement>;
using ObservableDataObject = Observable<DataObject, std::pair<std::string, DataElement>>;

}  // namespace framework
