#include "game/appearance/StylingScene.h"

#include "engine/frame/World.h"
#include "engine/ui/Layout.h"
#include "studio/core/Load.h"
#include "studio/core/Localization.h"

namespace game {

void StylingSceneBase::ShowTabs(std::vector<StylingTab> all, std::string_view first) {
  shown_ = std::move(all);
  tabs->Fill(shown_, [this](ItemCell& cell, const StylingTab& tab) { ShowTab(cell, tab); });
  // From now on they keep their places, so that the open one can lie above its neighbours.
  auto& grid = *tabs->content->Get<engine::GridLayout>();
  grid.ArrangeAnew();
  grid.SetEnabled(false);
  tabTaps_ = tabs->Tapped.Connect(this, &StylingSceneBase::Open);
  auto& cell = *tabs->content->At(first)->Get<ItemCell>();
  tabs->Choose(&cell);
  Open(cell);
}

void StylingSceneBase::ShowTab(ItemCell& cell, const StylingTab& tab) {
  cell.Object().SetName(tab.id);
  cell.ShowIcon(tab.icon);
}

void StylingSceneBase::Open(ItemCell& cell) {
  tab_ = static_cast<std::size_t>(cell.index);
  title->SetKey(shown_[tab_].title);
  std::vector<ItemCell*> all = tabs->Cells();
  std::ranges::sort(all, std::greater(), &ItemCell::index);
  all.push_back(&cell);
  for (const ItemCell* each : all) each->Object().SetSiblingIndex(std::numeric_limits<int>::max());
  OpenTab();
  if (items->Cells().empty()) return FillItems();
  items->LoadItemList([this] { FillItems(); });
}

std::shared_ptr<studio::PoseCycle> StylingSceneBase::Idle(const std::string& controller,
                                                          studio::PoseCycle::Names standbys,
                                                          studio::PoseCycle::Names poses) {
  studio::PZCharacterAnimation& animation = CurRole().Animation();
  const std::string first = standbys.front();
  animation.SetAnimatorController(controller);
  auto cycle = std::make_shared<studio::PoseCycle>(*random_, std::move(standbys), std::move(poses));
  animation.SetAnimationData(cycle);
  animation.Play(first);
  return cycle;
}

void StylingSceneBase::ShowJewellery(bool show) {
  for (const studio::PavoDressItemModelSet& worn : CurRole().Body().Worn())
    if (worn.ItemHolder->kind->hides != studio::PavoDressCoverLayer::None)
      CurRole().Dress().SetDressItemsActive(worn.ItemHolder->id, show);
}

void StylingSceneBase::FaceToCamera(float seconds) {
  view->Turn(stand->transform.LocalEuler().y, seconds);
}

void StylingSceneBase::Sparkle(const std::string& effect, const glm::vec3& place) {
  if (sparkle_) sparkle_->Destroy();
  sparkle_ = studio::PavoLoad::Instantiate(GetWorld(), effect, nullptr, engine::Stay::Local);
  if (sparkle_) sparkle_->transform.SetPosition(sparkle_->transform.Position() + place);
}

}  // namespace game
