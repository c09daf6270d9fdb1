#include "framework/online/economy/Goods.h"

namespace framework {

void CollectGameElementsCommand::Execute(const std::vector<GameElementData>& gameElements) {
  Log("Execute");
  const auto together = gameDB_->SaveTogether();
  for (const GameElementData& element : gameElements) Collect(element);
}

void CollectGameElementsCommand::Collect(const GameElementData& element) {
  Log("<color=green>Collecting game element :</color> {}", element.ToString());
  switch (element.type) {
    case GameElementType::Currency:
      currencyStateModel_->IncreaseCurrency(element);
      break;
    case GameElementType::Item:
      CollectItem(element);
      break;
    case GameElementType::State:
      progressStateModel_->IncreaseProgress(element);
      break;
  }
}

void CollectGameElementsCommand::CollectItem(const GameElementData& element) {
  const auto item = itemConfigModel_->GetItem(element.key);
  if (item && item->itemType == ItemType::Currency) {  // such as a purse of coins
    currencyStateModel_->IncreaseCurrency(ItemConfigModel::ToGameElement(*item));
  } else {
    inventoryStateModel_->IncreaseQuantity(element);
  }
}

void BindGoods(Context& main) {
  main.BindShared<CollectGameElementsSignal>();
  engine::BindCommands<CollectGameElementsSignal, CollectGameElementsCommand>(main);
}

}  // namespace framework
