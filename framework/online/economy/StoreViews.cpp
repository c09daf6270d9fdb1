/*
 * Connects presses to the store: one button buys its item outright, another dispatches a signal
 * that is bound here to a command adding a shop popup.
 */
#include "framework/online/economy/StoreViews.h"

#include "engine/object/Template.h"
#include "framework/scene/ModalHandles.h"

namespace framework {

void BuyItemButtonView::Act() {
  Log("BuyItemButton itemId:{} click", itemID);
  // The returned task is dropped, so a refusal shows nothing here.
  storeManager->BuyItem(itemID, CurrencyType::AutoDetect);
}

void OpenShopCommand::Open(std::string_view name, const char* popup) {
  CoreLogger::LogDebug(name, "Execute");
  modalityManager_->Add(std::make_shared<AppModalHandle>(popup), true, false);
}

void AddStoreTypes(ComponentTypes& types) {
  types.Add<BuyItemButtonView, StorePanelView, ExampleShopButtonView>();
}

void BindStoreViews(Context& main) {
  main.BindShared<ExampleRequestOpenShopSignal>();
  engine::BindCommands<ExampleRequestOpenShopSignal, ExampleShopButtonCommand>(main);
}

}  // namespace framework
