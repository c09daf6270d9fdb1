// Buys items, packs and upgrades with the currencies of the player. The price is taken first; what was bought then goes
// the way of all goods.
//
//   store->BuyItem("scissors_1", CurrencyType::AutoDetect).Then(this, [](const BuyItemResult& result) { ... });
#pragma once

#include "engine/frame/Task.h"
#include "framework/online/economy/Goods.h"
#include "framework/online/economy/ItemGroups.h"

namespace framework {

enum class CurrencyType { AutoDetect, VirtualCurrency };
// The names are more than log text: AnyItemAvailableToBuy compares the keys of costs with the name
// VirtualCurrency, so renaming it changes which items match.
ENUM_NAMES(CurrencyType, AutoDetect, VirtualCurrency)
enum class BuyItemResultCode { Success, RestrictionsNotMet, InsufficientCurrency, Error = 4 };
// Error is 4, so the value 3 belongs to no result; a cast from a number must allow for the gap.
ENUM_NAMES(BuyItemResultCode, Success, RestrictionsNotMet, InsufficientCurrency, Error)

struct BuyItemResult {
  // Reads as bought unless it is set, so whoever builds a result has to give the code.
  BuyItemResultCode resultCode = BuyItemResultCode::Success;
};

// Goes out after the price is taken and after the goods signal, and for items of type Reward
// alone.
struct RewardItemBoughtSignal : engine::Signal<const ItemConfigData&> {};

class IStoreManager {
 public:
  using Purchase = engine::Task<BuyItemResult>;  // settled at once, never rejected

  virtual ~IStoreManager() = default;
  virtual Purchase BuyItem(const std::string& itemId, CurrencyType currencyType) = 0;
  virtual Purchase BuyItemGroup(const std::string& itemGroupId) = 0;
  virtual bool AnyItemAvailableToBuy(CurrencyType currencyType) const = 0;  // that the player has not and can pay
};

class StoreManager : public IStoreManager, public Tagged {
 public:
  Purchase BuyItem(const std::string& itemId, CurrencyType currencyType) override;
  Purchase BuyItemGroup(const std::string& itemGroupId) override;
  bool AnyItemAvailableToBuy(CurrencyType currencyType) const override;
  // Not part of IStoreManager; callers need the class itself, which BindStore binds as well.
  bool HasSufficientCurrencyForItem(const ItemConfigData& item) const;

 private:
  using Price = std::vector<GameElementData>;

  // The default serves packs and upgrades, whose calls carry no currency type of their own.
  BuyItemResultCode Buy(const std::string& itemId, CurrencyType currencyType = CurrencyType::AutoDetect);
  BuyItemResultCode BuyItemWithVC(const ItemConfigData& item);
  // The one place that takes currency; the other ways to buy end here.
  BuyItemResultCode BuyItemByCostArray(const ItemConfigData& item, const Price& costs);
  BuyItemResultCode BuyItemPack(const ItemGroupConfigData& group);
  BuyItemResultCode BuyUpgrade(const ItemGroupConfigData& group);
  BuyItemResultCode Refuse(std::string_view why) const;

  Inject<IGameDB> gameDB_;
  Inject<ItemConfigModel> itemConfigModel_;
  Inject<ItemGroupConfigModel> itemGroupConfigModel_;
  Inject<InventoryStateModel> inventoryStateModel_;
  Inject<CurrencyStateModel> currencyStateModel_;
  Inject<RestrictionVerifier> restrictionVerifier_;
  Inject<CollectGameElementsSignal> collectGameElementsSignal_;
  Inject<RewardItemBoughtSignal> rewardItemBoughtSignal_;
};

void BindStore(Context& main);

}  // namespace framework
