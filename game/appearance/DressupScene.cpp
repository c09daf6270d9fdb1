#include "game/appearance/DressupScene.h"

#include "engine/frame/World.h"
#include "game/player/ItemLock.h"

namespace game {

using studio::PavoDressItemHolder;
using studio::PavoLockType;

// All but the last two have a tab. Those are what players design, too.
struct GameDressupSceneManage::Category : StylingTab {
  const char* animation;  // what she does with something new of it
  PavoLockType lock = PavoLockType::Non;
};
constexpr GameDressupSceneManage::Category GameDressupSceneManage::categories[] = {
    {{"diy", "Sprite/Category/mydesign", "txt_part_diy"}, "du_tops"},
    {{"dress", "Sprite/Category/dresses", "txt_kind_dress"}, "du_tops", PavoLockType::RV},
    {{"top", "Sprite/Category/top", "txt_kind_top"}, "du_tops"},
    {{"bottom", "Sprite/Category/bottoms", "txt_kind_bottom"}, "du_bottoms"},
    {{"shoes", "Sprite/Category/shoes", "txt_part_shoes"}, "du_bottoms"},
    {{"accessories", "Sprite/Category/necklace", "txt_part_accessories"}, "du_hair", PavoLockType::RV},
    {{"jacket", nullptr, nullptr}, "du_tops"},
    {{"skirt", nullptr, nullptr}, "du_tops"},
};

const GameDressupSceneManage::Category* GameDressupSceneManage::GetCategoryData(std::string_view id) {
  const Category* found = std::ranges::find(categories, id, &Category::id);
  return found == std::end(categories) ? nullptr : found;
}

// ---------------------------------------------------------------- beginning and end

void GameDressupSceneManage::initCharacter() {
  StylingSceneBase::initCharacter();
  nearPoint_ = view->nearPoint;
  Idle("dress_player_animator", {"standby_01", "standby_02"}, {});
  CurRole().Shadow()->EnableFollowFreezeY(.003f);
}

void GameDressupSceneManage::initUI() {
  StylingSceneBase::initUI();
  openTabs_->SetCurrSceneId(SceneID());
  taps_ = items->Tapped.Connect(this, &GameDressupSceneManage::Tap);
  const auto isTab = [](const Category& category) { return category.icon != nullptr; };
  std::vector<StylingTab> all;
  std::ranges::copy_if(categories, std::back_inserter(all), isTab);
  ShowTabs(std::move(all), "top");
}

// A video opens a tab for one visit.
void GameDressupSceneManage::PlayEnd() {
  StylingSceneBase::PlayEnd();
  CurRole().Shadow()->EnableFollowFreezeY(.01f);
  for (const Category& category : categories) openTabs_->RemovePurchesList({category.id});
  openTabs_->SetCurrSceneId(studio::PavoSceneID::None);
}

// ---------------------------------------------------------------- what there is

void GameDressupSceneManage::ShowTab(ItemCell& cell, const StylingTab& tab) {
  StylingSceneBase::ShowTab(cell, tab);
  cell.lock->InitState(
      {.itemId = tab.id, .lockType = GetCategoryData(tab.id)->lock, .flurryKey = fmt::format("Map_{}", tab.id)},
      openTabs_.Share());
}

void GameDressupSceneManage::OpenTab() {
  LookAt(categories[Tab()].id);
}

void GameDressupSceneManage::FillItems() {
  const std::string_view category = categories[Tab()].id;
  offered_.clear();
  refusals_.clear();
  if (category == "diy") {
    for (const std::string& id : designs_->AllCustomizedDressIds())
      if (const auto* item = wardrobe_->ConfigHolder().GetItemHolder(id)) offered_.push_back(item);
  } else if (auto* shop = CurRole().Dress().GetDressSceneHolder("common")) {
    for (const auto* offer : shop->GetItemHolders(category)) offered_.push_back(offer->LinkedDressItemHolder);
  }
  items->Fill(offered_, [this](ItemCell& cell, const PavoDressItemHolder* item) { ShowItem(cell, *item); });
  ShowWorn();
}

void GameDressupSceneManage::ShowItem(ItemCell& cell, const PavoDressItemHolder& item) {
  cell.Object().SetName(item.id);
  if (const auto* design = designs_->GetDressData(item.id)) {
    cell.ShowIcon([this, design] { return designs_->LoadIcon(*design); });
  } else if (!item.spriteHolders.empty()) {
    cell.ShowIcon(item.spriteHolders[0].assetPath);
  }
  auto& lock = dynamic_cast<GameButtonStateControl&>(*cell.lock);
  lock.InitState(LockOf(item, cell.index), bought_.Share());
  refusals_.push_back(
      lock.OnTooFewCoins.Connect(this, [this] { device_->ShowToast(texts_->Get("txt_diy_coins_tip")); }));
}

// Where the tab itself is free, one in three wants a video. What she wears was opened before, perhaps by a video that is
// forgotten since.
studio::PavoLockableItemData GameDressupSceneManage::LockOf(const PavoDressItemHolder& item, int place) const {
  const Category& tab = categories[Tab()];
  const bool isOwn = !item.offer, isFree = isOwn || CurRole().Dress().ItemIsDressed(item.id);
  const bool wantsVideo = !isFree && tab.lock == PavoLockType::Non && place % 3 == 1;
  return {.itemId = item.id,
          .price = isFree ? 0 : item.offer->price,
          .lockType = wantsVideo ? PavoLockType::RV : PavoLockType::Non,
          .flurryKey = fmt::format("Map_{}_{:03}", tab.id, isOwn ? 1 : place + 1)};
}

// ---------------------------------------------------------------- on and off

void GameDressupSceneManage::Tap(ItemCell& cell) {
  const PavoDressItemHolder& item = *offered_[static_cast<std::size_t>(cell.index)];
  studio::PavoRoleDress& dress = CurRole().Dress();
  const bool isNew = !dress.ItemIsDressed(item.id);
  isNew ? designs_->AddDressToRole(item.id, CurRole()) : dress.RemoveDressItem({item.id});
  ShowWorn();
  LookAt(item.category->id);
  const Category* category = GetCategoryData(item.category->id);
  if (category && CurRole().Body().Mover().State() != category->animation)
    CurRole().Animation().Play(category->animation);
  SetNextButtonStatus(true);
  if (isNew) PlayEffect(item.id);
}

void GameDressupSceneManage::ShowWorn() const {
  for (ItemCell* cell : items->Cells()) cell->SetChosen(CurRole().Dress().ItemIsDressed(cell->Object().Name()));
}

void GameDressupSceneManage::LookAt(std::string_view category) {
  constexpr float seconds = .8f;
  view->nearPoint = categories[Tab()].id == std::string_view("shoes") ? m_Camera_Pos_Shoes : nearPoint_;
  FaceToCamera(seconds);
  view->GoTo(category == "shoes"         ? m_Camera_Pos_Shoes
             : category == "accessories" ? m_Camera_Pos_Acessory
                                         : view->farPoint,
             seconds);
}

// Each kind has its own sparkle. The first that an id speaks of counts.
void GameDressupSceneManage::PlayEffect(std::string_view itemId) {
  constexpr std::pair<std::string_view, const char*> effects[] = {
      {"dress", "Particle_suit"},
      {"diy", "Particle_suit"},
      {"top", "Particle_top"},
      {"bottom", "particle_bottom"},
      {"sock", "particle_bottom"},
      {"shoe", "Particle_shoes"},
      {"necklace", "Particle_accessories"},
      {"earring", "Particle_accessories"},
      {"glasses", "Particle_accessories"},
  };
  audio->PlaySound(studio::PavoAudioID::Button_Click_07, false);
  for (const auto& [word, effect] : effects)
    if (itemId.find(word) != std::string_view::npos)
      return Sparkle(effect, CurRole().GetTransform().Position() + glm::vec3(0, 0, .25f));
}

}  // namespace game
