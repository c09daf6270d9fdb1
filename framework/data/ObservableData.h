// Settings whose changes others can follow. The nodes change as all do; whoever changes them tells what was done.
//
//   ObservableDataArray looks;
//   changes_ = looks.Changed->Connect(this, &Shelf::Show);   // until the connection or the shelf ends
//   looks.Add(look);
//   looks.InvokeHandlers(CollectionAction::Add, {look});
#pragma once

#include <vector>

#include "engine/object/Event.h"
#include "framework/data/DataElement.h"

namespace framework {

enum class CollectionAction { Add, Move, Remove, Replace, Reset };

template <class Node, class Item>
class Observable : public Node {
 public:
  using Items = std::vector<Item>;
  using Node::Node;

  void InvokeHandlers(CollectionAction action, const Items& newItems, const Items& oldItems = {}) const {
    (*Changed)(*this, action, oldItems, newItems);
  }

  // Copies mean the same node, so they share who listens.
  const std::shared_ptr<engine::Event<const Node&, CollectionAction, const Items&, const Items&>> Changed =
      std::make_shared<engine::Event<const Node&, CollectionAction, const Items&, const Items&>>();
};

using ObservableDataArray = Observable<DataArray, DataElement>;
using ObservableDataObject = Observable<DataObject, std::pair<std::string, DataElement>>;

}  // namespace framework
