#include "game/map/Cheats.h"

#include "engine/frame/World.h"
#include "engine/ui/DropDown.h"
#include "game/fashionshow/runway/RankPopup.h"
#include "game/foundation/GameSpeed.h"
#include "game/map/orders/Orders.h"
#include "studio/core/DebugSettings.h"
#include "studio/core/Popup.h"

namespace game {

class GameGmPopup : public studio::PavoGenericPopupBase {
 public:
  Ref<engine::DropDown> m_dropDown;
  FIELDS_AFTER(PavoGenericPopupBase, GameGmPopup, m_dropDown)

  void AddCoinHandler() { purse_->AddCoin(100000); }
  void AddExpHandler() { level_->AddExp(50); }
  void CompleteFashionShowHandler() { shows_->CompleteFashionShow(); }
  void LeaderBoardHandler() {
    judge_->DrawRank(run_->result);
    OpenLeaderboard(*m_MainController);
  }
  void AddNewOrders() {
    std::vector<std::string> garments = factory_->GetRandomSuitList(2);
    for (std::string& garment : garments) garment.insert(0, "diy_");  // as if she had designed them
    orders_->PreAddOrder(2, garments, garments.front());
  }
  void ChangeGameSpeedHandler() {
    engine::Clock& clock = GetWorld().clock;
    speed_->scale = clock.Scale() == 8 ? 1.f : 8.f;
    clock.SetScale(speed_->scale);
  }
  OPERATIONS(GameGmPopup, AddCoinHandler, AddExpHandler, CompleteFashionShowHandler, LeaderBoardHandler, AddNewOrders,
             ChangeGameSpeedHandler)

 protected:
  void OnStart() override {
    std::vector<std::string> levels;
    int current = 0;
    for (const GLD_Levels& row : levels_->Rows()) {
      if (row.m_level == record_->Level()) current = static_cast<int>(levels.size());
      levels.push_back(std::to_string(row.m_level));
    }
    m_dropDown->SetOptions(std::move(levels));
    m_dropDown->Set(current, engine::Notify::No);
    choices_ = m_dropDown->Changed.Connect(this, &GameGmPopup::OnLevelChange);
    PavoGenericPopupBase::OnStart();
  }

 private:
  void OnLevelChange(int index) {
    record_->SetLevel(levels_->Rows()[index].m_level);
    levelSet_->Dispatch();
    experienceChanged_->Dispatch(static_cast<int>(record_->CurExp()), false);
  }

  Inject<GameRecordStateModel> record_;
  Inject<GLD_LevelsConfig> levels_;
  Inject<PlayerLevelUpSignal> levelSet_;
  Inject<PlayerLevelExpChangeSignal> experienceChanged_;
  Inject<CurrencyDataManager> purse_;
  Inject<LevelDataManager> level_;
  Inject<FashionShowDataManager> shows_;
  Inject<FashionShowDataFactory> factory_;
  Inject<ShowJudge> judge_;
  Inject<TShowData> run_;
  Inject<OrderManager> orders_;
  Inject<GameSpeed> speed_;
  Connection choices_;
};

// Ads between the scenes can be left out for a while.
class GameShowInterstitialButton : public studio::PavoUINormalButton {
 protected:
  void OnRegister() override {
    PavoUINormalButton::OnRegister();
    nameText = Object().Find<engine::Text>(engine::Search::All);
    ShowState();
  }
  void OnClick() override {
    PavoUINormalButton::OnClick();
    settings_->IsSkipInterstitialEnabled = !settings_->IsSkipInterstitialEnabled;
    ShowState();
  }

 private:
  void ShowState() {
    if (nameText) nameText->text = fmt::format("Show Interstitial:{}", !settings_->IsSkipInterstitialEnabled);
  }

  Inject<studio::PavoDebugSettingsData> settings_;
  Ref<engine::Text> nameText;
};

void OpenCheats(studio::PavoMainController& controller) {
  controller.ShowPopup("GMPopup", framework::IModalMaskType::NonMasked);
}

void AddCheats(World& world) {
  world.types.Add<GameGmPopup, GameShowInterstitialButton>();
}

}  // namespace game
