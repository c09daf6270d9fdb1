// Matches: whatever happens on the way, what was reached counts once.
#include "framework/online/live/Matches.h"

#include "framework/online/live/Realtime.h"
#include "framework/online/live/Teams.h"
#include "tests/framework/economy_game.h"
#include "tests/framework/sync_game.h"

namespace framework {
namespace {

enum class Counter { buttons };
ENUM_NAMES(Counter, buttons)

class MatchTest : public TimedEconomyTest {
 protected:
  MatchStateModel& Match() { return Get<MatchStateModel>(); }
  void Play(int score, int buttons = 1) {
    Match().IncreaseScore(score);
    Match().IncreaseXp(3);
    Match().IncreaseProgress(Counter::buttons, buttons);
    Match().IncreaseCurrencyEarned(CurrenciesType::soft, 5);
  }
  std::string Reached() {
    const auto& progress = Get<ProgressStateModel>();
    return fmt::format("level {} top {} xp {} buttons {} coins {}", progress.GetMaxLevel(), progress.GetTopScore(),
                       progress.GetXp(), progress.GetProgressValue("buttons"), Coins());
  }
};

TEST_F(MatchTest, HoweverAMatchEndsItCountsOnce) {
  using enum MatchStatus;
  struct Case {
    const char* name;
    std::function<void(MatchStateModel&)> end;
    const char* reached;
  };
  const auto then = [](std::vector<MatchStatus> ends) {
    return [ends](MatchStateModel& match) {
      for (const MatchStatus end : ends) match.EndMatch(end);
    };
  };
  const Case cases[] = {
      {"won", then({Won}), "level 7 top 10 xp 3 buttons 1 coins 5"},
      {"won twice", then({Won, Won}), "level 7 top 10 xp 6 buttons 2 coins 10"},
      {"lost, then won", then({Lost, Won}), "level 7 top 10 xp 9 buttons 3 coins 15"},
      {"ended by a pause", then({Pause, Playing, Lost}), "level 7 top 10 xp 12 buttons 4 coins 20"},
      {"won from the pause",
       [](MatchStateModel& match) {
         match.Player().matchStatus = Pause;
         match.EndMatch(Won);
       },
       "level 7 top 10 xp 15 buttons 5 coins 25"},
      {"the game was closed",
       [this](MatchStateModel&) { world.contexts.First()->Make<MatchStateModel>()->EndMatch(Won); },
       "level 7 top 10 xp 15 buttons 5 coins 30"},
  };
  Match().EndMatch(Won);
  EXPECT_EQ(Reached(), "level 0 top 0 xp 0 buttons 0 coins 0") << "none has begun";
  for (const Case& c : cases) {
    Match().StartMatchInLevel(7);
    Play(10);
    c.end(Match());
    EXPECT_EQ(Reached(), c.reached) << c.name;
  }
  Match().StartMatch();
  Play(20);
  Match().EndMatch(Won);
  EXPECT_EQ(Reached(), "level 7 top 20 xp 18 buttons 6 coins 35") << "in no level";
  EXPECT_EQ(Get<LevelStateModel>().GetAllSharedState().size(), 1U);
  EXPECT_EQ(log->Count("Tried to end a match when status isnt Playing or Paused"), 6);
  EXPECT_EQ(log->Count("StartMatch was called multiple times without calling EndMatch"), 1);
}

TEST_F(MatchTest, ALevelKeepsItsBestMatch) {
  struct Case {
    int score, buttons, kept;
  };
  const auto play = [this](const Case& c) {
    Match().StartMatchInLevel("gala");
    Play(c.score, c.buttons);
    Match().EndMatch(MatchStatus::Won);
    EXPECT_EQ(Get<LevelStateModel>().GetLevelProgress("gala", Counter::buttons).value, c.kept) << c.score;
  };
  for (const Case& c : {Case{100, 1, 1}, {100, 2, 2}, {90, 3, 2}}) play(c);
  Match().SetLeadingProgressType(Counter::buttons);
  for (const Case& c : {Case{50, 4, 4}, {200, 3, 4}}) play(c);
}

TEST_F(MatchTest, WhoHearsOfTheEndMayFailOrBeginTheNextOne) {
  const Connection failing = Get<MatchEndSignal>().Connect([] { throw std::runtime_error("a view"); });
  const Connection next = Get<TopScoreSignal>().Connect([this](int) { Match().StartMatchInLevel(8); });
  std::vector<int> before;
  const Connection scores = Get<MatchScoreUpdatedSignal>().Connect([&](int score) { before.push_back(score); });
  Match().StartMatchInLevel(7);
  Match().SetScore(4);
  Match().SetScore(10);
  Match().SetScore(10);
  EXPECT_EQ(before, (std::vector{0, 4}));
  Play(0);
  Match().EndMatch(MatchStatus::Won);
  EXPECT_EQ(Reached(), "level 7 top 10 xp 3 buttons 1 coins 5");
  EXPECT_EQ(Get<LevelStateModel>().GetLevel("7").score, 10);
  EXPECT_EQ(Match().GetLevel(), "8");
  EXPECT_EQ(Match().GetScore(), 0);
  EXPECT_EQ(Get<IGameDB>().LoadState<MatchStateData>()->playersMatchData.front().matchStatus, MatchStatus::Won);
}

TEST_F(MatchTest, AGameThatIsKilledWhileAMatchEndsHasAllOfItOrNothing) {
  const std::filesystem::path left = data.root / "killed";
  const Connection kill = Get<TopScoreSignal>().Connect([&](int) { copy(data.file.parent_path(), left); });
  Match().StartMatchInLevel(7);
  Play(10);
  Match().EndMatch(MatchStatus::Won);
  engine::Sqlite database(left / data.file.filename());
  database.Query("SELECT state_id, state_data FROM state WHERE state_id IN ('matchState', 'progressState')", {},
                 [](const engine::Sqlite::Row& row) { EXPECT_EQ(row.Text(1), "") << row.Text(0); });
}

TEST_F(MatchTest, AnotherDeviceDoesNotEndAMatch) {
  Match().StartMatchInLevel(7);
  Play(10);
  Get<IGameDB>().SyncState("matchState", R"({"playersMatchData": [{"score": 99, "matchStatus": 4}]})");
  Get<SyncStatesSignal>().Dispatch({"matchState"});
  EXPECT_EQ(Match().GetScore(), 10);
  Match().EndMatch(MatchStatus::Won);
  EXPECT_EQ(Reached(), "level 7 top 10 xp 3 buttons 1 coins 5");
  Get<IGameDB>().SyncState("matchState", R"({"playersMatchData": [{"score": 99, "matchStatus": 4}]})");
  Get<SyncStatesSignal>().Dispatch({"matchState"});
  EXPECT_EQ(Match().GetScore(), 99);
}

TEST_F(MatchTest, NoneBeginsWhileTheLastOneCannotBeRead) {
  Match().StartMatchInLevel(7);
  Play(10);
  Match().EndMatch(MatchStatus::Won);
  engine::Sqlite(data.file).Change("ALTER TABLE state RENAME TO gone");
  EXPECT_FALSE(Get<IGameDB>().LoadState<MatchStateData>());
  Match().StartMatchInLevel(8);
  EXPECT_EQ(log->Count("Cannot Start Match - Match data is empty, this means serialisation failed."), 1);
  EXPECT_EQ(Match().GetLevel(), "7");
  engine::Sqlite(data.file).Change("ALTER TABLE gone RENAME TO state");
  Match().StartMatchInLevel(8);
  EXPECT_EQ(Match().MatchStatus(), MatchStatus::Playing);
}

TEST_F(MatchTest, PlayersAreKnownByTheirProfile) {
  Get<SocialStateModel>().SetPlayerId("12");
  Match().StartMatch();
  Match().IncreaseScore(5);
  PlayerMatchData mia = *Match().GetPlayer("12");
  mia.xpGained = 9;
  EXPECT_TRUE(Match().SetPlayer(mia));
  EXPECT_EQ(Match().Player().xpGained, 9);
  EXPECT_EQ(Match().GetScore("12"), 5);
  EXPECT_EQ(Match().GetScore("13"), 0);
  EXPECT_FALSE(Match().GetPlayer("13"));
  EXPECT_FALSE(Match().SetPlayer({.playerProfile = {.playerId = "13"}}));
  EXPECT_EQ(Match().GetPlayers().size(), 1U);
}

TEST_F(MatchTest, ChanceIsAlikeForTheSameSeed) {
  const auto draw = [this] {
    std::string drawn;
    for (int i = 0; i < 200; ++i) {
      const int number = Match().GetRandValue(-2, 10);
      const float share = Match().GetRandValue();
      EXPECT_TRUE(number >= -2 && number < 10 && share >= 0 && share < 1);
      drawn += fmt::format("{} {} ", number, share);
    }
    return drawn;
  };
  Match().StartMatchWithSeed(77);
  const std::string first = draw();
  EXPECT_NE(draw(), first);
  Match().StartMatchWithSeed(77);
  EXPECT_EQ(draw(), first);
  Match().StartMatch();
  EXPECT_GE(Match().MatchSeed(), 0);
}

TEST(RealtimeTest, MessagesAreBytesAndShortOnesAreRefused) {
  ReadyDto ready;
  ready.level = 258;
  EXPECT_EQ(ready.Serialize(), std::string("\2\1\0\0", 4));
  SyncRealtimeDto sent, got;
  sent.randomSeed = -77;
  EXPECT_TRUE(got.Desserialize(sent.Serialize()));
  EXPECT_EQ(got.randomSeed, -77);
  EXPECT_FALSE(got.Desserialize("abc"));
  EXPECT_EQ(got.randomSeed, -77);
  EXPECT_EQ(PingDto().Serialize(), "");
  EXPECT_TRUE(PingDto().Desserialize(""));
}

TEST(MatchReportTest, TheServerHearsHowItWentBeforeAndTheTeamGetsTheScore) {
  server::GameServer server;
  ServedGame mia(server.Address());
  AddEconomyTables(mia.data.seed);
  mia.Begin();
  mia.Ask(RequestType::AddTeam, {}, R"({"teamInfo": {"name": "Ink"}})");
  mia.Get<TeamSyncService>()->JoinTeam("1");
  mia.Frames(20);
  engine::BindCommands<MatchEndSignal, RefreshTeamStateCommand>(*mia.world.contexts.First());
  const auto play = [&](int score, MatchStatus end) {
    mia.Get<MatchStateModel>()->StartMatchInLevel(7);
    mia.Get<MatchStateModel>()->SetScore(score);
    mia.Get<MatchStateModel>()->EndMatch(end);
    mia.Frames(20);
  };
  play(10, MatchStatus::Won);
  server.Fail({.request = "score", .times = 2, .cut = true});
  play(20, MatchStatus::Won);
  play(0, MatchStatus::Lost);
  std::vector<std::string> reports;
  for (const server::Asked& asked : server.Heard())
    if (const auto start = asked.body.find("\"level\"");
        start != std::string::npos && asked.target.ends_with("levelReport"))
      reports.push_back(asked.body.substr(start));
  EXPECT_EQ(reports,
            (std::vector<std::string>{R"("level":7,"win":true,"firstTime":true,"firstWin":true,"score":10})",
                                      R"("level":7,"win":true,"firstTime":false,"firstWin":false,"score":20})",
                                      R"("level":7,"win":false,"firstTime":false,"firstWin":false,"score":0})"}));
  EXPECT_EQ(mia.Ask(RequestType::GetTeam, {{"team", "1"}}).Body()["score"].AsInteger(), 30);
}

}  // namespace
}  // namespace framework
