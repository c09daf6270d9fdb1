// Things in a shop window, one of them large: a tap on its card or a swipe over the glass brings the next. The way
// there leads through the loading scene: ./play --scene Loading.
#pragma once

#include "engine/ui/Picture.h"
#include "framework/kernel/Views.h"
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
  FIELDS(ShopWindow, exhibits, cards, window)
  OPERATIONS(ShopWindow, Next)
  void Next() { cards->SelectItemByIndex((cards->SelectedIndex() + 1) % cards->Count()); }

 private:
  void OnStart() override;
  engine::Connection choices_;
};

}  // namespace app
