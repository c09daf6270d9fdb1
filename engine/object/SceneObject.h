// An object in the scene tree. It owns its children and components; whoever else knows it keeps a Ref.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Pane.h"
#include "engine/object/Transform.h"

namespace engine {

enum class Stay { World, Local, Reset };  // what keeps when an object changes its parent
enum class Search { Active, All };        // whether inactive objects below the first are looked at

class SceneObject final : public Alive {
 public:
  SceneObject(World& world, std::string name);
  ~SceneObject() override;

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }
  int Layer() const { return layer_; }  // 0 to 31
  void SetLayer(int layer) { layer_ = layer; }
  void SetLayerOfAll(int layer);  // of this object and all below
  World& GetWorld() const { return world_; }

  bool IsActive() const { return active_; }          // itself and all above it
  bool IsSelfActive() const { return selfActive_; }  // its own switch
  void SetActive(bool active);

  // Destroyed objects are no longer among the children, though their memory is freed at the end of the frame.
  SceneObject* Parent() const { return parent_; }
  const std::vector<std::unique_ptr<SceneObject>>& Children() const { return children_; }
  SceneObject& AddChild(std::string name);
  void SetParent(SceneObject* parent, Stay stay = Stay::World);  // null: a root of the scene
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // past the end means last
  bool IsWithin(const SceneObject& ancestor) const;

  Pane& AddPane();  // interface objects have one; a second call answers the first
  Pane* GetPane() const { return pane_.get(); }

  template <class T>
  T& Add() {
    auto made = Component::Make<T>();
    T& component = *made;
    Join(std::move(made));
    return component;
  }
  // The first of a type or interface on this object, in the order of its components.
  template <class T>
  T* Get() const {
    for (const auto& component : components_)
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  // On this object, then below it, in the order of the tree.
  template <class T>
  T* Find(Search search = Search::Active) const {
    if (T* own = Get<T>()) return own;
    for (const auto& child : children_)
      if (search == Search::All || child->selfActive_)
        if (T* found = child->template Find<T>(search)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindAll(Search search = Search::Active) const {
    std::vector<T*> all;
    Gather(all, search);
    return all;
  }
  template <class T>
  T* FindAbove() const {  // this object first
    for (const SceneObject* at = this; at; at = at->parent_)
      if (T* found = at->template Get<T>()) return found;
    return nullptr;
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

  // "Panel/Title" goes child by child; "." is this object, ".." its parent. Inactive objects count.
  SceneObject* At(std::string_view path) const;
  // The first of that name below, children before what lies deeper.
  SceneObject* FindNamed(std::string_view name) const;
  std::string Path() const;  // from the root, for messages

  // A copy with all below it, references among them redirected to the copies.
  SceneObject& Clone(SceneObject* parent, Stay stay = Stay::Local) const;

  // The same outside the tree, where no hook runs.
  std::unique_ptr<SceneObject> CopyAsleep() const;

  // Gone for every Ref, search and list at once; OnDisable runs in the call, the rest at the end of the frame.
  void Destroy();
  bool IsDead() const { return dead_; }

  // Lives on, with all below it, when its scene goes.
  void Outlive() { outlives_ = true; }

  Transform transform{*this};

 private:
  friend class Component;
  friend class Scenes;
  friend class TemplateReader;
  friend class World;

  void Join(std::unique_ptr<Component> component);
  void Attach(std::unique_ptr<SceneObject> child);
  void AttachAsRoot(std::unique_ptr<SceneObject> self);
  std::unique_ptr<SceneObject> Detach();
  std::unique_ptr<SceneObject> CopyTree(CopyMap& copies) const;
  void MarkAttached(bool attached);
  void SettlePanes();  // once a tree that was built apart stands
  void Place(Stay stay, const glm::mat4& oldWorld, glm::vec2 anchored);
  void RefreshActive(bool above);
  void CollectComponents(std::vector<Component*>& all) const;
  void WakeOrSleep();  // lets all components below follow the active switches
  void End();
  template <class T>
  void Gather(std::vector<T*>& all, Search search) const {
    for (const auto& component : components_)
      if (auto* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    for (const auto& child : children_)
      if (search == Search::All || child->selfActive_) child->Gather(all, search);
  }

  World& world_;
  std::string name_, tag_;
  SceneObject* parent_ = nullptr;
  std::vector<std::unique_ptr<SceneObject>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  std::unique_ptr<Pane> pane_;
  int layer_ = 0;
  int scene_ = 0;  // of a root: which loaded scene it came with
  bool selfActive_ = true, active_ = false, attached_ = false, dead_ = false, outlives_ = false;
};

}  // namespace engine
