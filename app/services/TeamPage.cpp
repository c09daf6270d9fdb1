#include <fmt/chrono.h>

#include "app/services/Pages.h"
#include "engine/frame/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "framework/online/live/Teams.h"
#include "framework/scene/ModalViews.h"
#include "studio/core/Localization.h"
#include "studio/ui/ItemList.h"

namespace app {
namespace {

using namespace framework;
using engine::Text;

// The best teams, or those whose names begin as she has written, and beside them who is in her own.
class TeamPage : public BaseModalView {
 public:
  Ref<studio::ItemList> teams, players;
  Ref<engine::InputField> search;
  Ref<SceneObject> alone;  // there while she is in none
  Ref<Text> left;          // until all begin anew
  FIELDS(TeamPage, teams, players, search, alone, left)

 protected:
  void OnStart() override;
  void AddListeners() override;
  void OnUpdate(float) override {
    const auto time = std::chrono::floor<std::chrono::seconds>(service_->TimeUntilNextTeamScoreReset());
    left->text = fmt::format("{:%H:%M:%S}", time);
  }

 private:
  void Refresh();
  void ShowTeams(const std::vector<TeamData>& all);
  void ShowPlayers(const std::vector<TeamStateData>& all);
  static void Write(const SceneObject& row, int rank, const std::string& name, int score, bool isMine);

  Inject<TeamSyncService> service_;
  Inject<TeamStateModel> mine_;
  Inject<TeamStateUpdatedSignal> joined_;
  Inject<PlayerInfoService> player_;
  Inject<studio::PavoLocalization> texts_;
  std::vector<Connection> listening_, joins_;
};

void TeamPage::AddListeners() {
  BaseModalView::AddListeners();
  listening_.push_back(search->Changed.Connect(this, [this](const std::string&) { Refresh(); }));
  listening_.push_back(joined_->Connect(this, &TeamPage::Refresh));
}

void TeamPage::OnStart() {
  BaseModalView::OnStart();
  Refresh();
}

void TeamPage::Refresh() {
  const std::string& start = search->Value();
  const auto found = start.empty() ? service_->GetTopTeams(true) : service_->GetTeamsByName(start);
  found.Then(this, [this, start](const auto& all) {
    if (start == search->Value()) ShowTeams(all);
  });
  alone->SetActive(!mine_->PlayerHasATeam());
  if (mine_->PlayerHasATeam()) service_->GetTeamTopPlayers().Then(this, [this](const auto& all) { ShowPlayers(all); });
}

void TeamPage::Write(const SceneObject& row, int rank, const std::string& name, int score, bool isMine) {
  const auto write = [&row](const char* part, const std::string& text) {
    row.FindNamed(part)->Get<Text>()->text = text;
  };
  write("Rank", std::to_string(rank));
  write("Name", name);
  write("Score", std::to_string(score));
  row.FindNamed("Mine")->SetActive(isMine);
}

void TeamPage::ShowTeams(const std::vector<TeamData>& all) {
  joins_.clear();
  teams->Fill(all, [this, rank = 0](SceneObject& row, const TeamData& team) mutable {
    const bool isMine = team.id == mine_->GetTeamId();
    Write(row, ++rank, team.teamInfo.name, team.score, isMine);
    auto* join = row.Find<engine::Button>();
    join->Object().SetActive(!isMine);
    joins_.push_back(join->Pressed.Connect(this, [this, id = team.id] { service_->JoinTeam(id); }));
  });
}

void TeamPage::ShowPlayers(const std::vector<TeamStateData>& all) {
  players->Fill(all, [this, rank = 0](SceneObject& row, const TeamStateData& player) mutable {
    const bool isMine = player.id == player_->NumericalPlayerId();
    Write(row, ++rank, isMine ? texts_->Get("txt_show_rank_player") : player.playerName, player.score, isMine);
  });
}

}  // namespace

void AddTeamPage(engine::World& world) {
  world.types.Add<TeamPage>();
}

}  // namespace app
