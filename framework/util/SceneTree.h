// Whole trees of objects, and rectangles placed by a corner.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/SceneObject.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// The object itself or the first of that name below, one branch after the other.
SceneObject* FindNode(SceneObject& node, std::string_view name, bool recursive = false);

// The names from the root down to the object, one a line, with a tab for each level.
std::string GetPath(const SceneObject& node);

// The object and all below it, from the last child of each to the first.
std::vector<SceneObject*> SelectSubtree(SceneObject& node);

// The first such component of each child that has one.
template <class T>
std::vector<T*> GetComponentsInImmediateChildren(const SceneObject& node) {
  std::vector<T*> found;
  for (const auto& child : node.Children())
    if (T* component = child->template Get<T>()) found.push_back(component);
  return found;
}

// The local pose of every object of the other tree, down to where the two have different numbers of children.
void AlignLocalTo(SceneObject& node, const SceneObject& other);

float ClampDegrees(float angle);  // by whole turns, until it lies between -360 and 360

// Put that corner of the rectangle at a point of the parent's space.
void SetLeftBottomPosition(SceneObject& object, glm::vec2 point);
void SetLeftTopPosition(SceneObject& object, glm::vec2 point);
void SetRightBottomPosition(SceneObject& object, glm::vec2 point);
void SetRightTopPosition(SceneObject& object, glm::vec2 point);

}  // namespace framework
