// What the store shows: its popup, and buttons that buy.
#pragma once

#include "framework/online/economy/Store.h"
#include "framework/online/publishing/ServiceButtons.h"
#include "framework/scene/Modality.h"

namespace framework {

// Buys an item at a press. What becomes of it shows wherever the player's goods are shown.
class BuyItemButtonView : public ServiceButtonView {
 public:
  std::string itemID;
  FIELDS(BuyItemButtonView, itemID)

 protected:
  bool NeedsConnection() const override { return true; }
  void Act() override;

 private:
  Inject<IStoreManager> storeManager;
};

// Marks the panels of shops.
class StorePanelView : public MainView {};

// Opens the shop. Which signal asks for it is up to the game.
class OpenShopCommand : public engine::Command<> {
 public:
  void Execute() override { Open("OpenShopCommand", "GamePopups/ShopModal"); }

 protected:
  void Open(std::string_view name, const char* popup);

 private:
  Inject<IModalityManager> modalityManager_;
};

// The same for a shop to try things in.
struct ExampleRequestOpenShopSignal : engine::Signal<> {};
class ExampleShopButtonCommand : public OpenShopCommand {
 public:
  void Execute() override { Open("ExampleShopButtonCommand", "GamePopups/ExampleShopModal"); }
};
class ExampleShopButtonView : public ServiceButtonView {
 protected:
  void Act() override { requestOpenShopSignal->Dispatch(); }

 private:
  Inject<ExampleRequestOpenShopSignal> requestOpenShopSignal;
};

void AddStoreTypes(ComponentTypes& types);
void BindStoreViews(Context& main);

}  // namespace framework
