#include "framework/online/economy/Economy.h"

#include "engine/object/Template.h"
#include "framework/online/economy/Boxes.h"
#include "framework/online/economy/Currency.h"
#include "framework/online/economy/Energy.h"
#include "framework/online/economy/Goods.h"
#include "framework/online/economy/ItemGroups.h"
#include "framework/online/economy/Progress.h"
#include "framework/online/economy/Rewards.h"
#include "framework/online/economy/StoreViews.h"
#include "framework/online/economy/Ticker.h"

namespace framework {

void AddEconomyTypes(ComponentTypes& types) {
  types.Add<EnergyCounterView, RewardButtonView>();
  AddStoreTypes(types);
}

void BindEconomy(Context& main) {
  BindCurrency(main);
  main.BindShared<ItemConfigModel, ItemGroupConfigModel, InventoryStateModel>();
  BindProgress(main);
  BindGoods(main);
  BindStore(main);
  BindStoreViews(main);
  BindRewards(main);
  BindBoxes(main);
  BindEnergy(main);
  BindTicker(main);
}

}  // namespace framework
