#include "engine/object/SceneObject.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "engine/frame/World.h"

namespace engine {

SceneObject::SceneObject(World& world, std::string name) : world_(world), name_(std::move(name)) {}
SceneObject::~SceneObject() = default;

void SceneObject::SetLayerOfAll(int layer) {
  layer_ = layer;
  for (const auto& child : children_) child->SetLayerOfAll(layer);
}

// ---------------------------------------------------------------- activity

void SceneObject::RefreshActive(bool above) {
  active_ = above && selfActive_ && !dead_;
  for (const auto& child : children_) child->RefreshActive(active_);
}

void SceneObject::CollectComponents(std::vector<Component*>& all) const {
  for (const auto& component : components_) all.push_back(component.get());
  for (const auto& child : children_) child->CollectComponents(all);
}

void SceneObject::WakeOrSleep() {
  std::vector<Component*> all;  // hooks may change the tree, but memory stays until the end of the frame
  CollectComponents(all);
  for (Component* component : all) component->FillSlots(false);
  for (Component* component : all) component->Create();
  for (Component* component : all) {
    component->Follow();
    if (!component->Object().IsActive()) component->StopRoutines();
  }
}

void SceneObject::SetActive(bool active) {
  if (selfActive_ == active || dead_) return;
  selfActive_ = active;
  if (!attached_) return;
  RefreshActive(!parent_ || parent_->active_);
  WakeOrSleep();
}

// ---------------------------------------------------------------- tree

SceneObject& SceneObject::AddChild(std::string name) {
  auto made = std::make_unique<SceneObject>(world_, std::move(name));
  SceneObject& child = *made;
  child.layer_ = layer_;
  Attach(std::move(made));
  return child;
}

void SceneObject::Attach(std::unique_ptr<SceneObject> child) {
  SceneObject& added = *child;
  added.parent_ = this;
  children_.push_back(std::move(child));
  added.MarkAttached(attached_);
  added.transform.Moved();
  added.RefreshActive(active_);
}

void SceneObject::AttachAsRoot(std::unique_ptr<SceneObject> self) {
  parent_ = nullptr;
  scene_ = world_.scenes.CurrentId();
  world_.roots_.push_back(std::move(self));
  MarkAttached(true);
  transform.Moved();
  RefreshActive(true);
}

void SceneObject::MarkAttached(bool attached) {
  attached_ = attached;
  for (const auto& child : children_) child->MarkAttached(attached);
}

void SceneObject::SettlePanes() {
  if (pane_) pane_->Refresh();
  for (const auto& child : children_)
    if (!pane_ || !child->pane_) child->SettlePanes();
}

std::unique_ptr<SceneObject> SceneObject::Detach() {
  auto& siblings = parent_ ? parent_->children_ : world_.roots_;
  const auto own = std::ranges::find(siblings, this, [](const auto& object) { return object.get(); });
  assert(own != siblings.end());
  std::unique_ptr<SceneObject> self = std::move(*own);
  siblings.erase(own);
  return self;
}

bool SceneObject::IsWithin(const SceneObject& ancestor) const {
  for (const SceneObject* at = this; at; at = at->parent_)
    if (at == &ancestor) return true;
  return false;
}

void SceneObject::SetParent(SceneObject* parent, Stay stay) {
  if (dead_ || parent == parent_ || (parent && (parent->dead_ || parent->IsWithin(*this)))) return;
  const glm::mat4 oldWorld = transform.Matrix();
  const glm::vec2 anchored = pane_ ? pane_->AnchoredPosition() : glm::vec2(0);
  const bool wasActive = active_;
  std::unique_ptr<SceneObject> self = Detach();
  if (parent) {
    parent->Attach(std::move(self));
  } else {
    AttachAsRoot(std::move(self));
  }
  Place(stay, oldWorld, anchored);
  if (wasActive != active_) WakeOrSleep();
}

void SceneObject::Place(Stay stay, const glm::mat4& oldWorld, glm::vec2 anchored) {
  transform.Moved();
  if (pane_) {
    pane_->SetAnchoredPosition(stay == Stay::Reset ? glm::vec2(0) : anchored);
  }
  if (stay == Stay::Reset) {
    transform.SetLocalRotation({1, 0, 0, 0});
    transform.SetLocalScale(glm::vec3(1));
    if (!pane_) transform.SetLocalPosition(glm::vec3(0));
  } else if (stay == Stay::World) {
    const glm::mat4 local = parent_ ? parent_->transform.InverseMatrix() * oldWorld : oldWorld;
    glm::vec3 scale(glm::length(glm::vec3(local[0])), glm::length(glm::vec3(local[1])),
                    glm::length(glm::vec3(local[2])));
    if (glm::determinant(glm::mat3(local)) < 0) scale.x = -scale.x;  // mirrored
    if (scale.x != 0 && scale.y > 0 && scale.z > 0) {
      transform.SetLocalRotation(glm::quat_cast(glm::mat3(local[0] / scale.x, local[1] / scale.y, local[2] / scale.z)));
      transform.SetLocalScale(scale);
    }
    transform.SetLocalPosition(local[3]);
  }
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = parent_ ? parent_->children_ : world_.roots_;
  const auto own = std::ranges::find(siblings, this, [](const auto& object) { return object.get(); });
  return static_cast<int>(own - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (dead_) return;
  auto& siblings = parent_ ? parent_->children_ : world_.roots_;
  const int last = static_cast<int>(siblings.size()) - 1, from = SiblingIndex(), to = std::clamp(index, 0, last);
  const auto at = [&](int place) { return siblings.begin() + place; };
  if (from < to) std::rotate(at(from), at(from + 1), at(to + 1));
  if (from > to) std::rotate(at(to), at(from), at(from + 1));
}

SceneObject* SceneObject::At(std::string_view path) const {
  const SceneObject* at = this;
  while (at && !path.empty()) {
    const std::string_view name = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    if (name == ".") continue;
    if (name == "..") {
      at = at->parent_;
      continue;
    }
    const auto child =
        std::ranges::find(at->children_, name, [](const auto& object) -> std::string_view { return object->name_; });
    at = child == at->children_.end() ? nullptr : child->get();
  }
  return const_cast<SceneObject*>(at);
}

SceneObject* SceneObject::FindNamed(std::string_view name) const {
  for (const auto& child : children_)
    if (child->name_ == name) return child.get();
  for (const auto& child : children_)
    if (SceneObject* found = child->FindNamed(name)) return found;
  return nullptr;
}

std::string SceneObject::Path() const {
  return parent_ ? parent_->Path() + "/" + name_ : name_;
}

Pane& SceneObject::AddPane() {
  if (!pane_) {
    pane_ = std::make_unique<Pane>(*this);
    pane_->SetAnchoredPosition(transform.LocalPosition());
  }
  return *pane_;
}

// ---------------------------------------------------------------- components and copies

void SceneObject::Join(std::unique_ptr<Component> made) {
  Component& component = *made;
  component.object_ = this;
  components_.push_back(std::move(made));
  if (!attached_) return;
  component.FillSlots(false);
  component.Create();
  if (component.created_) component.Follow();
}

std::unique_ptr<SceneObject> SceneObject::CopyTree(CopyMap& copies) const {
  auto copy = std::make_unique<SceneObject>(world_, name_);
  copies[this] = copy.get();
  copy->tag_ = tag_;
  copy->layer_ = layer_;
  copy->selfActive_ = selfActive_;
  copy->outlives_ = outlives_;
  copy->transform.position_ = transform.position_;
  copy->transform.rotation_ = transform.rotation_;
  copy->transform.scale_ = transform.scale_;
  copy->transform.stale_ = true;
  if (pane_) {
    copy->pane_ = std::make_unique<Pane>(*copy);
    copy->pane_->CopyFrom(*pane_);
    copy->transform.position_.z = transform.position_.z;
  }
  for (const auto& component : components_) {
    const ComponentType* type = world_.types.Of(*component);
    if (!type) {
      Error("{} has a component of an unlisted type, which is not copied", Path());
      continue;
    }
    std::unique_ptr<Component> made = type->make();
    made->enabled_ = component->enabled_;
    for (const Field& field : type->fields)
      field.type->copy(static_cast<char*>(type->address(*made)) + field.offset,
                       static_cast<char*>(type->address(*component)) + field.offset);
    copies[component.get()] = made.get();
    copy->Join(std::move(made));
  }
  for (const auto& child : children_) {
    std::unique_ptr<SceneObject> below = child->CopyTree(copies);
    below->parent_ = copy.get();
    copy->children_.push_back(std::move(below));
  }
  return copy;
}

std::unique_ptr<SceneObject> SceneObject::CopyAsleep() const {
  CopyMap copies;
  std::unique_ptr<SceneObject> copy = CopyTree(copies);
  std::vector<Component*> all;
  copy->CollectComponents(all);
  for (Component* component : all)
    if (const ComponentType* type = world_.types.Of(*component))
      RedirectFields(type->address(*component), type->fields, copies);
  return copy;
}

SceneObject& SceneObject::Clone(SceneObject* parent, Stay stay) const {
  std::unique_ptr<SceneObject> made = CopyAsleep();
  SceneObject& copy = *made;
  const glm::mat4 oldWorld = transform.Matrix();
  const glm::vec2 anchored = pane_ ? pane_->AnchoredPosition() : glm::vec2(0);
  if (parent) {
    parent->Attach(std::move(made));
  } else {
    copy.AttachAsRoot(std::move(made));
  }
  copy.SettlePanes();
  copy.Place(stay, oldWorld, anchored);
  if (copy.attached_) copy.WakeOrSleep();
  return copy;
}

// ---------------------------------------------------------------- the end

void SceneObject::End() {
  dead_ = true;
  for (const auto& component : components_) component->End();
  for (const auto& child : children_) child->End();
  EndLife();
}

void SceneObject::Destroy() {
  if (dead_) return;
  if (attached_) {
    RefreshActive(false);
    WakeOrSleep();
  }
  if (dead_) return;  // a hook was quicker
  End();
  world_.deadObjects_.push_back(Detach());
}

}  // namespace engine
