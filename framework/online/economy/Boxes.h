// Boxes with a surprise: items of the inventory that give a reward drawn by chance.
#pragma once

#include "framework/online/economy/Rewards.h"

namespace framework {

using MysteryBoxData = RewardData;  // empty when the box stayed shut

struct OpenMysteryBoxSignal : engine::Signal<const ItemConfigData&> {};
struct MysteryBoxOpenedSignal : engine::Signal<const MysteryBoxData&> {};
struct DoubleUpMysteryBoxSignal : engine::Signal<const MysteryBoxData&> {};

// The last prize, for as long as it can still be doubled.
struct MysteryBoxPrize {
  MysteryBoxData data;
};

// The box is used up only when there was something in it.
class CollectMysteryBoxCommand : public GameCommand<const ItemConfigData&> {
 public:
  void Execute(const ItemConfigData& mysteryBoxItem) override;

 private:
  bool CanOpen(const ItemConfigData& box) const;
  MysteryBoxData Open(const ItemConfigData& box);

  Inject<IGameDB> gameDB_;
  Inject<RewardService> rewardService_;
  Inject<RewardConfigModel> rewardConfigModel_;
  Inject<InventoryStateModel> inventoryStateModel_;
  Inject<MysteryBoxOpenedSignal> mysteryBoxOpenedSignal_;
  Inject<MysteryBoxPrize> prize_;
};

class DoubleUpMysteryBoxCommand : public GameCommand<const MysteryBoxData&> {
 public:
  void Execute(const MysteryBoxData& mbData) override;

 private:
  Inject<CollectGameElementsSignal> collectGameElementsSignal_;
  Inject<MysteryBoxPrize> prize_;
};

void BindBoxes(Context& main);

}  // namespace framework
