/*
 * Takes a purchase from an id to its outcome: the configuration row is looked up, restrictions and
 * balance are checked, the price is taken and the goods are announced by signal. Packs and
 * upgrades come down to the same single purchase and go on only if it succeeds. Both ways in hold
 * a SaveTogether value while they buy, and hand back a task that is already resolved; failures
 * travel in it as result codes.
 */
#include "framework/online/economy/Store.h"

namespace framework {

using enum BuyItemResultCode;

namespace {

// A price may name a currency twice.
std::vector<GameElementData> Summed(const std::vector<GameElementData>& costs) {
  // With 100 coins, two entries of 60 coins would each pass alone; as one entry of 120 they do
  // not.
  std::vector<GameElementData> sums;
  for (const GameElementData& cost : costs) Increase(sums, cost);
  return sums;
}

}  // namespace

IStoreManager::Purchase StoreManager::BuyItem(const std::string& itemId, CurrencyType currencyType) {
  // Held until the function returns, so the whole of Buy runs under it.
  const auto together = gameDB_->SaveTogether();
  return Purchase::Resolved(BuyItemResult{Buy(itemId, currencyType)});
}

IStoreManager::Purchase StoreManager::BuyItemGroup(const std::string& itemGroupId) {
  const auto group = itemGroupConfigModel_->GetGroup(itemGroupId);
  if (!group)
    return Purchase::Resolved(BuyItemResult{Refuse("Attempted to buy a non existing group with id " + itemGroupId)});
  const auto together = gameDB_->SaveTogether();
  const bool isPack = group->type == ItemGroupConfigType::Pack;
  return Purchase::Resolved(BuyItemResult{isPack ? BuyItemPack(*group) : BuyUpgrade(*group)});
}

BuyItemResultCode StoreManager::Refuse(std::string_view why) const {
  LogError("{}", why);
  return Error;
}

// ---------------------------------------------------------------- one item

BuyItemResultCode StoreManager::Buy(const std::string& itemId, CurrencyType currencyType) {
  const auto item = itemConfigModel_->GetItem(itemId);
  if (!item) return Refuse("There is no item with id " + itemId);
  if (currencyType == CurrencyType::AutoDetect && !ItemConfigModel::HasAnyCosts(*item))
    return Refuse("Attempted to purchase an item with no defined costs");
  return BuyItemWithVC(*item);
}

BuyItemResultCode StoreManager::BuyItemWithVC(const ItemConfigData& item) {
  // The alternative price stands in only where the main one is empty. A player who is short of the
  // main price gets InsufficientCurrency, without a second try.
  if (!item.costs.empty()) return BuyItemByCostArray(item, item.costs);
  return item.alternativeCosts.empty() ? Error : BuyItemByCostArray(item, item.alternativeCosts);
}

BuyItemResultCode StoreManager::BuyItemByCostArray(const ItemConfigData& item, const Price& costs) {
  // Comes before the balance, so a player who fails both is told RestrictionsNotMet.
  if (!restrictionVerifier_->VerifyRestrictions(item.restrictions)) {
    Log("StoreManager.BuyItemByCostArray - Restrictions not met for item - {}", item.id);
    return RestrictionsNotMet;
  }
  const Price price = Summed(costs);
  if (!currencyStateModel_->SufficientCurrency(price)) {
    Log("StoreManager.BuyItemByCostArray - Insufficient currency for item - {}", item.id);
    return InsufficientCurrency;
  }
  // From here on no step reports a failure. A new check belongs above this line, or a refused
  // player has paid already.
  currencyStateModel_->DecreaseCurrency(price);
  (*collectGameElementsSignal_)({ItemConfigModel::ToGameElement(item)});
  if (item.itemType == ItemType::Reward) (*rewardItemBoughtSignal_)(item);
  return Success;
}

// ---------------------------------------------------------------- several

BuyItemResultCode StoreManager::BuyItemPack(const ItemGroupConfigData& group) {
  if (group.items.empty()) return Refuse("BuyItemPack - Group contains no items");
  // A lone item is sold at its own price and announced by Buy, so it needs no pack cost and must
  // not reach the loop below.
  if (group.items.size() == 1) return Buy(group.items.front());
  const auto price = itemGroupConfigModel_->GetPackCost(group.id);
  if (!price) return Refuse("Cannot find Pack cost - item groups with more than one item require a pack cost item");
  const BuyItemResultCode result = Buy(price->id);
  if (result != Success) {
    Log("BuyItemPack - Will not collect game elements since buy attempt failed. Result code: {}",
        engine::NameOf(result));
    return result;
  }
  // Buy has announced the price item, so it is left out here: with A, B and price item P in the
  // group, Buy sends P and the loop sends A and B. Ids without a configuration row are passed
  // over.
  for (const std::string& id : group.items)
    if (const auto item = itemConfigModel_->GetItem(id); item && item->itemType != ItemType::PackCost)
      (*collectGameElementsSignal_)({ItemConfigModel::ToGameElement(*item)});
  return result;
}

BuyItemResultCode StoreManager::BuyUpgrade(const ItemGroupConfigData& group) {
  if (group.items.empty()) return Refuse("BuyUpgrade - Group contains no items");
  const std::string current = itemGroupConfigModel_->GetUsedItemId(group);
  // With nothing of the group in use, its first item is the next one.
  const std::string next =
      current.empty() ? group.items.front() : itemGroupConfigModel_->GetNextUpgradeItemId(current, group.id);
  if (next.empty()) return Refuse("Cannot upgrade item since - no upgrade available for item in group " + group.id);
  const BuyItemResultCode result = Buy(next);
  if (result != Success) {
    Log("BuyUpgrade - Will not collect item since buy attempt failed. Result code: {}", engine::NameOf(result));
    return result;
  }
  // The item in use changes after the payment, so a failed purchase leaves the old one in use.
  if (!current.empty()) inventoryStateModel_->SetItemUnUsed(current);
  inventoryStateModel_->SetItemInUse(next);
  return result;
}

// ---------------------------------------------------------------- what there is to buy

bool StoreManager::AnyItemAvailableToBuy(CurrencyType currencyType) const {
  // AutoDetect lets any cost pass. For VirtualCurrency a single cost with another key, in either
  // list, rules the item out.
  const auto isOfAnotherKind = [&](const GameElementData& cost) {
    return currencyType == CurrencyType::VirtualCurrency && cost.key != engine::NameOf(currencyType);
  };
  return std::ranges::any_of(itemConfigModel_->GetAllItems(), [&](const ItemConfigData& item) {
    return !inventoryStateModel_->HasItem(item.id) && std::ranges::none_of(item.costs, isOfAnotherKind) &&
           std::ranges::none_of(item.alternativeCosts, isOfAnotherKind) && HasSufficientCurrencyForItem(item);
  });
}

bool StoreManager::HasSufficientCurrencyForItem(const ItemConfigData& item) const {
  const auto canPay = [this](const Price& costs) {
    // An empty list means that there is no such price, not that the item is free.
    return !costs.empty() && currencyStateModel_->SufficientCurrency(Summed(costs));
  };
  return canPay(item.costs) || canPay(item.alternativeCosts);
}

void BindStore(Context& main) {
  main.BindShared<RewardItemBoughtSignal>();
  main.Bind<IStoreManager, StoreManager>(engine::Reach::Shared).As<StoreManager>();
}

}  // namespace framework
