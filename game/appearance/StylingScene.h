// What the styling scenes have in common: tabs, and beside them a list of what the open one holds.
//
//   void initUI() override { ShowTabs({...}, "top"); }    // which is open at first
//   void OpenTab() override { ... }                       // the player looks for something else now
//   void FillItems() override { items->Fill(..., ...); }  // when the old ones have left the list
#pragma once

#include "game/looks/HeroineScene.h"
#include "studio/people/FigureView.h"
#include "studio/people/PoseCycle.h"
#include "studio/ui/ItemList.h"

namespace game {

using studio::ItemCell;

struct StylingTab {
  const char* id;  // of its button, too
  const char* icon;
  const char* title;  // key of its text
};

class StylingSceneBase : public HeroineSceneBase {
 public:
  Ref<studio::ItemList> tabs;
  Ref<studio::PavoScrollControl> items;
  Ref<studio::PavoLocalizeView> title;
  Ref<studio::FigureView> view;
  FIELDS_AFTER(HeroineSceneBase, StylingSceneBase, tabs, items, title, view)

 protected:
  void ShowTabs(std::vector<StylingTab> all, std::string_view first);
  virtual void ShowTab(ItemCell& cell, const StylingTab& tab);
  virtual void OpenTab() {}
  virtual void FillItems() = 0;
  std::size_t Tab() const { return tab_; }  // the place of the open one
  const char* TabId() const { return shown_[tab_].id; }

  std::shared_ptr<studio::PoseCycle> Idle(const std::string& controller, studio::PoseCycle::Names standbys,
                                          studio::PoseCycle::Names poses);
  void ShowJewellery(bool show);  // whatever would hide what is done to her face, such as glasses
  void FaceToCamera(float seconds);
  void Sparkle(const std::string& effect, const glm::vec3& place);  // it takes the place of the last one

 private:
  void Open(ItemCell& cell);

  Inject<engine::Random> random_;
  std::vector<StylingTab> shown_;
  std::size_t tab_ = 0;
  Ref<SceneObject> sparkle_;
  Connection tabTaps_;
};

}  // namespace game
