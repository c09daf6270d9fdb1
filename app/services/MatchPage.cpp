#include "app/services/Pages.h"
#include "engine/frame/World.h"
#include "framework/online/live/Realtime.h"
#include "framework/online/live/Teams.h"
#include "framework/scene/ModalViews.h"
#include "studio/core/Audio.h"
#include "studio/core/Localization.h"
#include "studio/ui/ItemList.h"

namespace app {
namespace {

using namespace framework;
using engine::Text;
using studio::ItemCell, studio::ItemList;

enum class Catch { buttons };
ENUM_NAMES(Catch, buttons)

// A small game, to have matches of: each turn a button lies on the cloth, and somewhere beside it a needle.
class MatchPage : public BaseModalView, public IRealtimeMatchManager {
 public:
  Ref<ItemList> cloth, levels;
  Ref<Text> words, score;
  FIELDS(MatchPage, cloth, levels, words, score)

  // Nobody answers on this device.
  void FindMultiplayerMatch() override { realtime_->ShowMatchmakerWithMinMaxPlayers(2, 2), Say("txt_match_nobody"); }
  void FindQuickMatch() override { realtime_->StartQuickMatch(2, 2), Say("txt_match_nobody"); }

 protected:
  void OnStart() override;
  void AddListeners() override;
  void OnModalCloseComplete() override;

 private:
  static constexpr int spots = 12, enough = 10;
  template <class... Args>
  void Say(const char* text, const Args&... args) {
    words->text = texts_->Format(text, args...);
  }
  void Begin(int level);
  void Lay();
  void Take(int spot);
  void End(MatchStatus how);
  void ShowLevels();
  bool IsPlaying() { return matches_->MatchStatus() == MatchStatus::Playing; }

  Inject<MatchStateModel> matches_;
  Inject<LevelStateModel> best_;
  Inject<IRealtimeMultiplayerService> realtime_;
  Inject<RequestMultiplayerMatchSignal> opponentWanted_;
  Inject<RequestMultiplayerQuickMatchSignal> anybodyWanted_;
  Inject<RequestMultiplayerInviteSignal> friendWanted_;
  Inject<RequestMultiplayerWaitingRoomSignal> waits_;
  Inject<studio::PavoLocalization> texts_;
  Inject<studio::PavoAudio> audio_;
  int button_ = 0, needle_ = 0;  // where they lie
  std::vector<Connection> listening_;
};

void MatchPage::AddListeners() {
  BaseModalView::AddListeners();
  engine::BindCommands<MatchEndSignal, RefreshTeamStateCommand>(*GetWorld().contexts.Find("main"));
  listening_.push_back(opponentWanted_->Connect(this, &MatchPage::FindMultiplayerMatch));
  listening_.push_back(anybodyWanted_->Connect(this, &MatchPage::FindQuickMatch));
  listening_.push_back(friendWanted_->Connect(this, [this] { Say("txt_match_nobody"); }));
  listening_.push_back(waits_->Connect(this, [this] { Say("txt_match_nobody"); }));
  listening_.push_back(cloth->Tapped.Connect(this, [this](ItemCell& cell) { Take(cell.index); }));
  listening_.push_back(levels->Tapped.Connect(this, [this](ItemCell& cell) { Begin(cell.index + 1); }));
}

void MatchPage::OnStart() {
  BaseModalView::OnStart();
  cloth->Fill(std::vector<int>(spots), [](SceneObject&, int) {});
  levels->Fill(std::vector{1, 2, 3}, [](SceneObject& cell, int level) {
    cell.FindNamed("Level")->Get<Text>()->text = std::to_string(level);
  });
  ShowLevels();
  if (IsPlaying()) Lay();  // one that was begun elsewhere goes on
}

// Who leaves in the midst has lost.
void MatchPage::OnModalCloseComplete() {
  if (IsPlaying()) End(MatchStatus::Lost);
  BaseModalView::OnModalCloseComplete();
}

void MatchPage::ShowLevels() {
  for (ItemCell* cell : levels->Cells())
    cell->Object().FindNamed("Best")->Get<Text>()->text =
        std::to_string(best_->GetLevel(std::to_string(cell->index + 1)).score);
}

void MatchPage::Begin(int level) {
  if (IsPlaying()) End(MatchStatus::Lost);
  matches_->StartMatchInLevel(level);
  levels->Choose(levels->Cells()[static_cast<std::size_t>(level - 1)]);
  Say("txt_match_rule");
  Lay();
}

// The needle never lies where the button just was: a second tap there would lose the match.
void MatchPage::Lay() {
  const int taken = button_;
  button_ = matches_->GetRandValue(0, spots);
  do needle_ = matches_->GetRandValue(0, spots);
  while (needle_ == button_ || needle_ == taken);
  score->text = std::to_string(matches_->GetScore());
  for (ItemCell* cell : cloth->Cells()) {
    cell->Object().FindNamed("Catch")->SetActive(IsPlaying() && cell->index == button_);
    cell->Object().FindNamed("Needle")->SetActive(IsPlaying() && cell->index == needle_);
  }
}

void MatchPage::Take(int spot) {
  if (!IsPlaying()) return;
  if (spot == needle_) return End(MatchStatus::Lost);
  if (spot != button_) return;
  audio_->PlaySound(studio::PavoAudioID::Place_Item, false);
  matches_->IncreaseScore(10 * *ParseNumber<int>(matches_->GetLevel()));
  matches_->IncreaseXp(1);
  matches_->IncreaseProgress(Catch::buttons, 1);
  if (matches_->GetProgress(Catch::buttons).value == enough) return End(MatchStatus::Won);
  Lay();
}

void MatchPage::End(MatchStatus how) {
  if (how == MatchStatus::Won) matches_->IncreaseCurrencyEarned(CurrenciesType::soft, 5);
  matches_->EndMatch(how);
  Say(how == MatchStatus::Won ? "txt_match_won" : "txt_match_lost", matches_->GetScore());
  levels->Choose(nullptr);
  ShowLevels();
  Lay();
}

// The player's team, which gets what she scores.
class TeamLine : public MainView {
 public:
  Ref<Text> name, score;
  Ref<SceneObject> join;
  FIELDS(TeamLine, name, score, join)
  OPERATIONS(TeamLine, Join)
  void Join() { teams_->JoinTeam(""); }  // the server chooses

 protected:
  void AddListeners() override {
    joining_ = joined_->Connect(this, &TeamLine::Show);
    scoring_ = scored_->Connect(this, [this](int total) { score->text = std::to_string(total); });
  }
  void OnStart() override {
    MainView::OnStart();
    Show();
  }

 private:
  void Show() {
    name->text = team_->GetTeamName();
    join->SetActive(!team_->PlayerHasATeam());
    if (team_->PlayerHasATeam()) teams_->GetTeamData(team_->GetTeamId());
  }

  Inject<TeamSyncService> teams_;
  Inject<TeamStateModel> team_;
  Inject<TeamStateUpdatedSignal> joined_;
  Inject<TeamScoreUpdatedSignal> scored_;
  Connection joining_, scoring_;
};

}  // namespace

void AddMatchPage(engine::World& world) {
  world.types.Add<MatchPage, TeamLine>();
}

}  // namespace app
