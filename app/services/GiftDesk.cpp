#include "app/services/Pages.h"
#include "engine/frame/World.h"
#include "engine/ui/Button.h"
#include "framework/online/economy/Boxes.h"
#include "framework/online/economy/Ticker.h"

namespace app {
namespace {

using namespace framework;
using engine::Text;

// What the shop gives for nothing: a gift now and then, and what is in the boxes that she has.
class GiftDesk : public GameView {
 public:
  Ref<Text> gift, boxes;        // when the next one comes, and how many are left
  Ref<engine::Button> doubles;  // the last prize, once
  Ref<Text> words;              // what she got
  FIELDS(GiftDesk, gift, boxes, doubles, words)
  OPERATIONS(GiftDesk, TakeGift, OpenBox, DoublePrize)

  void TakeGift();
  void OpenBox();
  void DoublePrize();

 protected:
  void AddListeners() override;
  void OnEnable() override { StartRoutine(KeepCounting()); }

 private:
  static constexpr const char* box = "box_small";
  Routine KeepCounting();
  std::string Named(const std::vector<GameElementData>& goods) const;

  Inject<RewardService> rewards_;
  Inject<TickerService> ticker_;
  Inject<InventoryStateModel> inventory_;
  Inject<ItemConfigModel> items_;
  Inject<OpenMysteryBoxSignal> open_;
  Inject<MysteryBoxOpenedSignal> opened_;
  Inject<DoubleUpMysteryBoxSignal> double_;
  MysteryBoxData prize_;
  Connection openings_;
};

std::string GiftDesk::Named(const std::vector<GameElementData>& goods) const {
  std::string all;
  for (const GameElementData& one : goods) {
    const std::string coins = one.key == "hard" ? "gems" : "coins";
    const std::string& name = one.type == GameElementType::Item ? items_->GetName(one.key) : coins;
    all += fmt::format("{}{} {}", all.empty() ? "" : ", ", one.value, name);
  }
  return all;
}

void GiftDesk::AddListeners() {
  openings_ = opened_->Connect(this, [this](const MysteryBoxData& prize) {
    prize_ = prize;
    doubles->interactable = !prize.rewards.empty();
    words->text = prize.rewards.empty() ? "The box stays shut." : "In the box: " + Named(prize.rewards);
  });
}

void GiftDesk::TakeGift() {
  const auto goods = rewards_->CollectReward("gifts");
  words->text = goods.empty() ? "There is no gift yet." : "A gift: " + Named(goods);
  ticker_->StartRewardTimer();
}

void GiftDesk::OpenBox() {
  if (inventory_->GetQuantity(box) == 0) {
    words->text = "Buy a box first.";
  } else if (const auto item = items_->GetItem(box)) {
    open_->Dispatch(*item);
  }
}

void GiftDesk::DoublePrize() {
  doubles->interactable = false;
  words->text = "And again: " + Named(prize_.rewards);
  double_->Dispatch(prize_);
}

Routine GiftDesk::KeepCounting() {
  co_await engine::Until{[this] { return IsInjected(); }};
  for (;; co_await engine::Seconds{0.2f}) {
    const bool waits = ticker_->IsTimerRunning(TickerService::RewardTimerID);
    gift->text = waits ? ticker_->TimerCounter(TickerService::RewardTimerID) : "Take a gift";
    boxes->text = fmt::format("Open: {}", inventory_->GetQuantity(box));
  }
}

}  // namespace

void AddGiftDesk(engine::World& world) {
  world.types.Add<GiftDesk>();
}

}  // namespace app
