#include "framework/util/TreeTools.h"

#include <algorithm>

namespace framework {
namespace {

std::string Line(int level, const std::string& name) {
  return std::string(level, '\t') + " " + name + "\n";
}

std::string Skeleton(const SceneObject& node, int level) {
  std::string text = Line(level, node.Name());
  for (const auto& child : node.Children()) text += Skeleton(*child, level + 1);
  return text;
}

std::string Skeleton(const TreeSnapshot& tree, int level) {
  std::string text = Line(level, tree.Name());
  for (const auto& [name, child] : tree.Children()) text += Skeleton(child, level + 1);
  return text;
}

}  // namespace

void Visit(SceneObject& node, const std::function<bool(SceneObject&)>& visitor) {
  if (!visitor(node)) return;
  for (const auto& child : node.Children()) Visit(*child, visitor);
}

std::string PrintSkeleton(const SceneObject& node) {
  return Skeleton(node, 0);
}

std::string GetDump(const engine::AnimatorController& controller) {
  std::string text;
  for (const auto& [base, clip] : controller.Overrides()) text += base + " => " + (clip ? clip->name : "null") + "\n";
  return text;
}

std::vector<engine::AnimatorController::Override> GetActivePairs(const engine::AnimatorController& controller) {
  auto pairs = controller.Overrides();
  std::erase_if(pairs, [](const auto& pair) { return !pair.clip || pair.clip->name == pair.base; });
  return pairs;
}

std::vector<SceneObject*> GetEulerianPath(SceneObject& root) {
  std::vector<SceneObject*> path{&root};
  for (const auto& child : root.Children()) {
    std::ranges::copy(GetEulerianPath(*child), std::back_inserter(path));
    path.push_back(&root);
  }
  return path;
}

SceneObject* FindLCA(const SceneObject& root, std::span<SceneObject* const> nodes) {
  const auto isIn = [](const SceneObject& tree) { return [&tree](SceneObject* node) { return node->IsWithin(tree); }; };
  if (nodes.empty() || !std::ranges::all_of(nodes, isIn(root))) return nullptr;
  SceneObject* common = nodes.front();
  while (!std::ranges::all_of(nodes, isIn(*common))) common = common->Parent();
  return common;
}

TreeSnapshot::TreeSnapshot(SceneObject& root) : root_(root), name_(root.Name()) {
  for (const auto& child : root.Children()) children_[child->Name()] = TreeSnapshot(*child);
}

bool TreeSnapshot::Contains(const SceneObject& node) const {
  return root_ == &node ||
         std::ranges::any_of(children_, [&](const auto& child) { return child.second.Contains(node); });
}

bool TreeSnapshot::Contains(const std::string& name) const {
  return name_ == name ||
         std::ranges::any_of(children_, [&](const auto& child) { return child.second.Contains(name); });
}

std::string TreeSnapshot::ToString() const {
  return Skeleton(*this, 0);
}

}  // namespace framework
