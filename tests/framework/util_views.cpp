#include <gtest/gtest.h>

#include "framework/util/ViewLists.h"

namespace framework {
namespace {

struct Article {
  std::string id;
  int price = 0;
};

class ArticleView : public Component, public IGenericListData<Article>, public IIdentifiable<std::string> {
 public:
  Article article;
  void SetData(const Article& data) override { article = data; }
  std::string GetId() const override { return article.id; }
};

class Shop : public testing::Test {
 protected:
  Shop() { world.types.Add<ArticleView, GoToggle, engine::Toggle>(); }
  std::shared_ptr<engine::Template> Item(const std::string& text) {
    engine::Reading reading;
    return std::make_shared<engine::Template>(world, engine::Json::Parse(text), reading);
  }
  template <class List>
  List& Open() {
    auto& list = world.AddObject("Shelf").Add<List>();
    list.templateData = Item(R"({"name": "Item", "components": {"ArticleView": {}, "GoToggle": {}, "Toggle": {}}})");
    list.SetItems({{"hat", 5}, {"shoe", 7}, {"bag", 9}, {"shoe", 1}});
    return list;
  }
  engine::World world;
};

TEST_F(Shop, AListKeepsInStepWithItsRecords) {
  auto& list = Open<GenericViewList<ArticleView, Article>>();
  EXPECT_EQ(list.GetItemById("shoe")->article.price, 7);  // the first of two
  EXPECT_EQ(list.GetItemById("belt"), nullptr);
  list.RemoveItemById("shoe");
  EXPECT_EQ(list.GetItemById("shoe")->article.price, 1);

  list.templateDataFirst = Item(R"({"name": "Offer", "components": {"ArticleView": {}}})");
  list.SetItems({{"belt", 2}, {"tie", 3}});
  ASSERT_EQ(list.Object().Children().size(), 2u);
  EXPECT_EQ(list.Object().Children()[0]->Name(), "Offer");
  EXPECT_EQ(list.Object().Children()[1]->Name(), "Item");

  list.templateData = Item(R"({"name": "Empty"})");
  EXPECT_EQ(list.AddItem(), nullptr);
  EXPECT_EQ(list.Object().Children().size(), 2u);
}

// Both kinds of switches choose alike.
template <class List>
class Choosing : public Shop {};
using Kinds = testing::Types<ToggleViewList<ArticleView, Article>, GoToggleViewList<ArticleView, Article>>;
TYPED_TEST_SUITE(Choosing, Kinds);

TYPED_TEST(Choosing, TheChoiceIsToldAndStaysWithItsView) {
  auto& list = this->template Open<TypeParam>();
  std::vector<std::string> told;
  const Connection choices =
      list.ToggleSelectedEvent.Connect([&](ArticleView& view) { told.push_back(view.article.id); });
  const auto tap = [&](int index) {
    SceneObject& item = *list.itemObjectList[index];
    if constexpr (std::is_same_v<TypeParam, ToggleViewList<ArticleView, Article>>) {
      item.Get<engine::Toggle>()->Set(true);
    } else {
      item.Get<GoToggle>()->DoOnClick();
    }
  };
  EXPECT_EQ(list.SelectedItem(), nullptr);
  tap(1);
  list.SelectItemById("bag");
  list.SelectItemById("hat", false);
  tap(2);
  EXPECT_EQ(told, (std::vector<std::string>{"shoe", "bag", "bag"}));
  list.RemoveItemAt(0);
  EXPECT_EQ(list.SelectedItem()->article.id, "bag");
  list.RemoveItemById("bag");
  EXPECT_EQ(list.SelectedItem(), nullptr);
  tap(0);
  list.ResetSelected();
  EXPECT_EQ(list.SelectedIndex(), -1);
}

// Whoever is told of an item that goes may let others go, and scenes destroy items without asking.
TYPED_TEST(Choosing, ItemsMayGoInTheMidst) {
  auto& list = this->template Open<TypeParam>();
  const Connection going = list.ItemRemovedAction.Connect([&](ArticleView&) { list.Reset(); });
  list.SelectItemByIndex(2);
  list.RemoveItemAt(1);
  EXPECT_EQ(list.Count(), 0);
  EXPECT_TRUE(list.itemObjectList.empty());

  list.SetItems({{"hat", 5}, {"shoe", 7}, {"bag", 9}});
  list.SelectItemByIndex(1);
  list.itemObjectList[1]->Destroy();
  this->world.RunFrame(0.1f);
  EXPECT_EQ(list.SelectedItem(), nullptr);
  list.SelectItemById("bag");
  EXPECT_EQ(list.SelectedItem()->article.id, "bag");
  list.ResetSelected();
  list.Object().Destroy();
  this->world.RunFrame(0.1f);
}

}  // namespace
}  // namespace framework
