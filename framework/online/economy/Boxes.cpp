/*
 * Opens mystery boxes from the inventory and lets the last prize be collected a second time. The
 * opening command checks the box, draws its reward, stores the result in the shared
 * MysteryBoxPrize and announces it. The doubling command pays out from that stored prize and
 * empties it.
 */
#include "framework/online/economy/Boxes.h"

namespace framework {

// The order matters: the later branches use the reward found in the second, which is known not to
// be null by then.
bool CollectMysteryBoxCommand::CanOpen(const ItemConfigData& box) const {
  if (box.itemType != ItemType::Reward) {
    LogError("CollectMysteryBox - input item is not of reward type : {}", box.id);
  } else if (const auto reward = rewardConfigModel_->GetById(box.itemTypeKey); !reward) {
    LogError("Cannot find reward with id : {}", box.itemTypeKey);
  } else if (reward->rewardType != RewardType::MysteryBox) {
    LogError("Attempted to collect mystery box using a reward of a different type. Reward Id: {}", box.itemTypeKey);
  } else if (inventoryStateModel_->GetQuantity(box.id) < 1) {
    LogError("The player has no box with id : {}", box.id);
  } else {
    return true;
  }
  return false;
}

MysteryBoxData CollectMysteryBoxCommand::Open(const ItemConfigData& box) {
  // Lives until the function returns, so that the collected reward and the used-up box are saved
  // together.
  const auto together = gameDB_->SaveTogether();
  const std::string& reward = box.itemTypeKey;
  MysteryBoxData opened = rewardService_->CollectRandomReward(reward, rewardService_->AllIds(reward), true);
  if (!opened.rewardItemId.empty()) inventoryStateModel_->DecreaseQuantity(box.id, 1);
  return opened;
}

void CollectMysteryBoxCommand::Execute(const ItemConfigData& mysteryBoxItem) {
  Log("Execute");
  if (!CanOpen(mysteryBoxItem)) return;
  const MysteryBoxData opened = Open(mysteryBoxItem);
  // Stored before the signal, so a listener that asks for doubling at once finds its prize.
  prize_->data = opened;
  mysteryBoxOpenedSignal_->Dispatch(opened);
}

void DoubleUpMysteryBoxCommand::Execute(const MysteryBoxData& mbData) {
  if (mbData.rewardItemId.empty() || mbData.rewardItemId != prize_->data.rewardItemId)
    return Log("These prizes cannot be doubled, or were already");
  Log("Doubling up mystery box prizes");
  // Emptied before paying out: a repeated request for the same prize no longer matches and is
  // turned away.
  const MysteryBoxData prize = std::exchange(prize_->data, {});
  collectGameElementsSignal_->Dispatch(prize.rewards);
}

void BindBoxes(Context& main) {
  main.BindShared<OpenMysteryBoxSignal, MysteryBoxOpenedSignal, DoubleUpMysteryBoxSignal, MysteryBoxPrize>();
  engine::BindCommands<OpenMysteryBoxSignal, CollectMysteryBoxCommand>(main);
  engine::BindCommands<DoubleUpMysteryBoxSignal, DoubleUpMysteryBoxCommand>(main);
}

}  // namespace framework
