// The one road by which players are given something: whoever grants coins, things or progress sends the signal, once.
//
//   collectGameElementsSignal_->Dispatch({GameElementData::CreateItem("hanger_gold", 1)});
#pragma once

#include "framework/kernel/Views.h"
#include "framework/online/economy/Progress.h"

namespace framework {

struct CollectGameElementsSignal : engine::Signal<const std::vector<GameElementData>&> {};

// All is in the player's records when the signal has been sent.
class CollectGameElementsCommand : public GameCommand<const std::vector<GameElementData>&> {
 public:
  void Execute(const std::vector<GameElementData>& gameElements) override;

 private:
  void Collect(const GameElementData& element);
  void CollectItem(const GameElementData& element);

  Inject<IGameDB> gameDB_;
  Inject<InventoryStateModel> inventoryStateModel_;
  Inject<CurrencyStateModel> currencyStateModel_;
  Inject<ProgressStateModel> progressStateModel_;
  Inject<ItemConfigModel> itemConfigModel_;
};

void BindGoods(Context& main);

}  // namespace framework
