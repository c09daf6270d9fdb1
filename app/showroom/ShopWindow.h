// Things in a shop window, one of them large: a tap on its card or a swipe over the glass brings the next. Passers-by
// are scenes of their own, which come beside it. The way there leads through a title and a loading scene: ./play
// --scene Title.
#pragma once

#include "engine/ui/Picture.h"
#include "framework/kernel/Views.h"
#include "framework/scene/SceneController.h"
#include "framework/util/ViewLists.h"

namespace app {

class ExhibitCard : public engine::Component, public framework::IGenericListData<std::string> {
 public:
  engine::Ref<engine::Picture> picture;
  FIELDS(ExhibitCard, picture)
  void SetData(const std::string& sprite) override;
};
class ExhibitCards : public framework::GoToggleViewList<ExhibitCard, std::string> {};

class ShopWindow : public framework::GameView {
 public:
  std::vector<std::string> exhibits;  // small pictures, in the order of the large ones
  engine::Ref<ExhibitCards> cards;
  engine::Ref<framework::ViewToggle> window;
  std::vector<std::string> passersBy;  // their scenes
  FIELDS(ShopWindow, exhibits, cards, window, passersBy)
  OPERATIONS(ShopWindow, Next, Call)
  void Next() { cards->SelectItemByIndex((cards->SelectedIndex() + 1) % cards->Count()); }
  void Call();  // the next one, who takes the place of the last

 private:
  void OnStart() override;
  void LayOut();
  std::size_t calls_ = 0;
  engine::Connection choices_;
};

}  // namespace app
