// Lists of views: for each record a copy of a template below the list. One of the views may be chosen.
//
//   class ArticleView : public Component, public IGenericListData<Article> { ... };
//   class Shelf : public GoToggleViewList<ArticleView, Article> {};  // named in content, like other components
//
//   shelf->SetItems(articles);
//   choices_ = shelf->ToggleSelectedEvent.Connect(this, [this](ArticleView& view) { ... });
#pragma once

#include <algorithm>
#include <any>

#include "engine/device/Log.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "engine/ui/Button.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// What a view may be besides.
template <class Data>
class IGenericListData {
 public:
  virtual ~IGenericListData() = default;
  virtual void SetData(const Data& data) = 0;
};
template <class Id>
class IIdentifiable {
 public:
  virtual ~IIdentifiable() = default;
  virtual Id GetId() const = 0;
  virtual bool Identify(const Id& id) const { return GetId() == id; }
};

template <class TItemView, class TItemData = std::any, class TDataId = std::string>
class GenericViewList : public Component {
 public:
  std::shared_ptr<engine::Template> templateData, templateDataFirst;  // the first item may look different
  std::vector<Ref<SceneObject>> itemObjectList;                       // also those that content has put there
  FIELDS(GenericViewList, templateData, templateDataFirst, itemObjectList)

  Event<TItemView&> ItemAddedAction, ItemRemovedAction;

  const std::vector<Ref<TItemView>>& ItemList() const { return _itemList; }
  int Count() const { return static_cast<int>(_itemList.size()); }

  void LoadTemplate(const std::string& path) {
    templateData = GetWorld().assets->template Find<engine::Template>(path);
    if (!templateData) engine::Error("GenericViewList: there is no template {}", path);
  }

  TItemView* AddItem() {
    const auto& from = itemObjectList.empty() && templateDataFirst ? templateDataFirst : templateData;
    if (!from) return engine::Error("GenericViewList: {} has no template", Object().Path()), nullptr;
    SceneObject& object = from->Instantiate(&Object());
    auto* view = object.template Get<TItemView>();
    if (!view) {
      engine::Error("GenericViewList: AddItem {} missing component {}", object.Name(),
                    engine::TypeName(typeid(TItemView)));
      object.Destroy();
      return nullptr;
    }
    itemObjectList.emplace_back(object);
    _itemList.emplace_back(view);
    OnItemAdded(*view, object);
    return view;
  }
  TItemView* AddItem(const TItemData& data) {
    TItemView* view = AddItem();
    if (auto* taker = dynamic_cast<IGenericListData<TItemData>*>(view)) taker->SetData(data);
    return view;
  }
  void AddItems(const std::vector<TItemData>& all) {
    for (const TItemData& data : all) AddItem(data);
  }
  void SetItems(const std::vector<TItemData>& all) {
    Reset();
    AddItems(all);
  }

  int GetItemIndexById(const TDataId& id) const {  // -1 when there is none
    const auto found = std::ranges::find_if(_itemList, [&](const Ref<TItemView>& view) {
      const auto* known = dynamic_cast<const IIdentifiable<TDataId>*>(view.Get());
      return known && known->Identify(id);
    });
    return found == _itemList.end() ? -1 : static_cast<int>(found - _itemList.begin());
  }
  TItemView* GetItemById(const TDataId& id) const { return ItemAt(GetItemIndexById(id)); }

  void RemoveItemById(const TDataId& id) { RemoveItemAt(GetItemIndexById(id)); }
  void RemoveItemAt(int index) {
    if (index < 0 || index >= Count()) return;
    const Ref<SceneObject> object = itemObjectList[index];
    const Ref<TItemView> view = _itemList[index];
    itemObjectList.erase(itemObjectList.begin() + index);  // first, since whoever is told may let others go
    _itemList.erase(_itemList.begin() + index);
    if (view) OnItemRemoved(*view, *object);
    if (object) object->Destroy();
  }
  void Reset() {
    while (Count() > 0) RemoveItemAt(Count() - 1);
  }

 protected:
  TItemView* ItemAt(int index) const { return index >= 0 && index < Count() ? _itemList[index].Get() : nullptr; }
  int IndexOf(const SceneObject& object) const {
    const auto found = std::ranges::find(itemObjectList, &object, &Ref<SceneObject>::Get);
    return found == itemObjectList.end() ? -1 : static_cast<int>(found - itemObjectList.begin());
  }

  void OnCreate() override {
    for (const Ref<SceneObject>& object : itemObjectList) {
      _itemList.emplace_back(object->template Get<TItemView>());
      if (TItemView* view = _itemList.back().Get()) OnItemAdded(*view, *object);
    }
  }
  void OnDestroy() override { Reset(); }
  virtual void OnItemAdded(TItemView& view, SceneObject&) { ItemAddedAction(view); }
  virtual void OnItemRemoved(TItemView& view, SceneObject&) { ItemRemovedAction(view); }

 private:
  std::vector<Ref<TItemView>> _itemList;  // in step with the objects
};

// One of the views is chosen, or none. How that shows and is tapped is up to those who derive.
template <class TItemView, class TItemData = std::any, class TDataId = std::string>
class SelectingViewList : public GenericViewList<TItemView, TItemData, TDataId> {
 public:
  Event<TItemView&> ToggleSelectedEvent;

  int SelectedIndex() const { return selected_ ? this->IndexOf(*selected_) : -1; }  // -1 for none
  TItemView* SelectedItem() const { return this->ItemAt(SelectedIndex()); }
  virtual void SelectItemByIndex(int index, bool allowEventDispatch = true) = 0;
  void SelectItemById(const TDataId& id, bool allowEventDispatch = true) {
    if (const int index = this->GetItemIndexById(id); index >= 0) SelectItemByIndex(index, allowEventDispatch);
  }

 protected:
  Ref<SceneObject> selected_;  // the choice stays with its view, and goes with it
};

// With the switches of the interface, in the ToggleGroup on the list's own object.
template <class TItemView, class TItemData = std::any, class TDataId = std::string>
class ToggleViewList : public SelectingViewList<TItemView, TItemData, TDataId> {
 public:
  using Base = SelectingViewList<TItemView, TItemData, TDataId>;
  Event<TItemView&> ToggleUnSelectedEvent;

  void SelectItemByIndex(int index, bool allowEventDispatch = true) override {
    if (!this->ItemAt(index)) return;
    const Ref<SceneObject> object = this->itemObjectList[index];
    auto* toggle = object->template Get<engine::Toggle>();
    if (toggle) toggle->Set(true, allowEventDispatch ? engine::Notify::Yes : engine::Notify::No);
    this->selected_ = object;
  }
  void ResetSelected() {
    this->selected_ = nullptr;
    Group().SetAllOff();
  }

 protected:
  void OnItemAdded(TItemView& view, SceneObject& object) override {
    Base::OnItemAdded(view, object);
    auto* toggle = object.Get<engine::Toggle>();
    if (!toggle) return engine::Error("ToggleViewList: ImplementToggle missing Toggle component");
    toggle->SetEnabled(false);  // it joins its group when it is switched on
    toggle->group = Group();
    toggle->SetEnabled(true);
    toggle->Set(false);
    std::erase_if(changes_, [](const Connection& change) { return !change.IsConnected(); });
    changes_.push_back(toggle->Changed.Connect(
        this, [this, object = Ref<SceneObject>(object)](bool on) { on ? Select(object) : Unselect(); }));
  }

 private:
  engine::ToggleGroup& Group() { return this->Object().template GetOrAdd<engine::ToggleGroup>(); }
  void Select(const Ref<SceneObject>& object) {
    this->selected_ = object;
    if (TItemView* chosen = this->SelectedItem()) this->ToggleSelectedEvent(*chosen);
  }
  void Unselect() {
    TItemView* before = Group().mayAllBeOff ? this->SelectedItem() : nullptr;
    if (!before) return;
    this->selected_ = nullptr;
    ToggleUnSelectedEvent(*before);
  }

  std::vector<Connection> changes_;
};

// On or off, each with an object that shows it. A Button beside it switches it, or whatever content binds to DoOnClick.
class GoToggle : public Component {
 public:
  Ref<SceneObject> selected, unSelected;
  bool isOn = false;
  FIELDS(GoToggle, selected, unSelected, isOn)
  Event<GoToggle&> ToggleEvent;

  bool IsOn() const { return isOn; }
  void SetIsOn(bool on);
  void DoOnClick();
  OPERATIONS(GoToggle, DoOnClick)

 protected:
  void OnCreate() override;
  void OnStart() override { SetIsOn(isOn); }

 private:
  Connection presses_;
};

// With a GoToggle on each item. A tap on the chosen one chooses it again.
template <class TItemView, class TItemData = std::any, class TDataId = std::string>
class GoToggleViewList : public SelectingViewList<TItemView, TItemData, TDataId> {
 public:
  using Base = SelectingViewList<TItemView, TItemData, TDataId>;

  void SelectItemByIndex(int index, bool allowEventDispatch = true) override {
    TItemView* chosen = this->ItemAt(index);
    if (!chosen) return;
    Switch(this->selected_, false);
    this->selected_ = this->itemObjectList[index];
    Switch(this->selected_, true);
    if (allowEventDispatch) this->ToggleSelectedEvent(*chosen);
  }
  void ResetSelected() {
    this->selected_ = nullptr;
    for (const Ref<SceneObject>& object : this->itemObjectList) Switch(object, false);
  }

 protected:
  void OnItemAdded(TItemView& view, SceneObject& object) override {
    Base::OnItemAdded(view, object);
    std::erase_if(taps_, [](const Connection& tap) { return !tap.IsConnected(); });
    taps_.push_back(object.GetOrAdd<GoToggle>().ToggleEvent.Connect(
        this, [this](GoToggle& toggle) { SelectItemByIndex(this->IndexOf(toggle.Object())); }));
  }

 private:
  static void Switch(const Ref<SceneObject>& object, bool on) {
    if (object) object->template Get<GoToggle>()->SetIsOn(on);
  }

  std::vector<Connection> taps_;
};

// Shows one of several objects at a time, at first none.
class ViewToggle : public Component {
 public:
  std::vector<Ref<SceneObject>> views;
  FIELDS(ViewToggle, views)

  void OpenView(int index) { OpenView(*views.at(index)); }
  void OpenView(SceneObject& view);

 protected:
  void OnCreate() override;

 private:
  Ref<SceneObject> _activeView;
};

}  // namespace framework
