// Looking over whole trees of objects: as text, as a picture of a moment, and for what two objects have in common.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/animate/AnimatorController.h"
#include "engine/data/OrderedMap.h"
#include "engine/object/SceneObject.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// From the top down. Below an object for which the visitor answers false nothing is visited.
void Visit(SceneObject& node, const std::function<bool(SceneObject&)>& visitor);

// One name a line, with a tab for each level.
std::string PrintSkeleton(const SceneObject& node);

// Which clip plays in place of which: all that may be replaced, a line each, and those that are.
std::string GetDump(const engine::AnimatorController& controller);
std::vector<engine::AnimatorController::Override> GetActivePairs(const engine::AnimatorController& controller);

// The way around a tree that comes back to each object after each of its children.
std::vector<SceneObject*> GetEulerianPath(SceneObject& root);

// The lowest object that all of them lie below, or are. Null when one is not in the tree of the root, and for none.
SceneObject* FindLCA(const SceneObject& root, std::span<SceneObject* const> nodes);

// A place and how far it is moved from there.
struct TranslatedPosition {
  glm::vec3 Position{0}, Translation{0};
  glm::vec3 FinalPosition() const { return Position + Translation; }
};

// The tree as it was when this was made. Of several children with one name it keeps the last.
class TreeSnapshot {
 public:
  TreeSnapshot() = default;
  explicit TreeSnapshot(SceneObject& root);

  SceneObject* Root() const { return root_.Get(); }  // null when it has gone since
  const std::string& Name() const { return name_; }
  const engine::OrderedMap<std::string, TreeSnapshot>& Children() const { return children_; }
  const TreeSnapshot* operator[](const std::string& name) const { return children_.Find(name); }
  bool Contains(const SceneObject& node) const;
  bool Contains(const std::string& name) const;
  std::string ToString() const;  // like PrintSkeleton

 private:
  Ref<SceneObject> root_;
  std::string name_;
  engine::OrderedMap<std::string, TreeSnapshot> children_;
};

}  // namespace framework
