#include "framework/online/economy/Economy.h"

#include "framework/online/economy/Currency.h"
#include "framework/online/economy/ItemGroups.h"

namespace framework {

void BindEconomy(Context& main) {
  BindCurrency(main);
  main.BindShared<ItemConfigModel, ItemGroupConfigModel, InventoryStateModel>();
}

}  // namespace framework
