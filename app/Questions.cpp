#include "app/Questions.h"

#include <map>

#include "app/StandInCamera.h"
#include "engine/data/Json.h"
#include "engine/data/Sqlite.h"
#include "engine/run/Application.h"
#include "framework/online/PublisherPlugin.h"
#include "game/shell/CoverScene.h"
#include "studio/core/Buttons.h"
#include "studio/people/People.h"

namespace app {

std::string ValueAt(const engine::Json& record, const std::string& path) {
  const engine::Json* value = &record;
  for (std::size_t at = 0; at < path.size();) {
    const std::size_t end = std::min(path.find('/', at), path.size());
    const std::string key = path.substr(at, end - at);
    value = value->IsList() ? &value->Items().at(std::stoul(key)) : &(*value)[key];
    at = end + 1;
  }
  return value->IsText() ? value->AsText() : value->Write();
}

namespace {

// GameRecordState/m_coins: what the player's database holds at this moment.
std::string AskState(const std::filesystem::path& database, const std::string& path) {
  const std::size_t name = std::min(path.find('/'), path.size());
  std::string answer = "nothing";
  engine::Sqlite(database, engine::Sqlite::Access::Read)
      .Query("SELECT state_data FROM state WHERE state_id = ?", {path.substr(0, name)}, [&](const auto& row) {
        answer = ValueAt(engine::Json::Parse(row.Text(0)), path.substr(std::min(name + 1, path.size())));
      });
  return answer;
}

}  // namespace

void AnswerScript(engine::Application& application) {
  engine::PlayScript* script = application.Script();
  if (!script) return;
  script->AddFinder([&](const std::string& name) { return studio::FindButton(application.world, name); });
  script->AddProbe("state", [&](const engine::PlayScript::Words& about) {
    return about.empty() ? "nowhere" : AskState(application.paths.player / "DB/game.db", about.front());
  });
  // For what chance decides: expect above GameRecordState/gold 570 yes
  script->AddProbe("above", [&](const engine::PlayScript::Words& about) {
    if (about.size() != 2) return "nothing to compare";
    const std::string value = AskState(application.paths.player / "DB/game.db", about[0]);
    return std::atof(value.c_str()) > std::atof(about[1].c_str()) ? "yes" : "no";
  });
  // Since it was asked for the last time: expect change GameRecordState/gold -100
  script->AddProbe("change",
                   [&, before = std::map<std::string, int>()](const engine::PlayScript::Words& about) mutable {
                     if (about.empty()) return std::string("nowhere");
                     const int now = std::atoi(AskState(application.paths.player / "DB/game.db", about[0]).c_str());
                     const auto known = before.try_emplace(about[0], now).first;
                     return std::to_string(now - std::exchange(known->second, now));
                   });
  studio::AddPeopleProbes(*script, application.world);
  // Between scenes and at the start they would come by the clock, and no script could count on what it finds.
  if (!script->Allows("ads"))
    application.world.contexts.AddBinder("main", [](engine::Context& main) {
      main.Bind<framework::QVPInterstitials>(engine::Reach::Shared);
      main.Bind<framework::QVPCrossPromotion>(engine::Reach::Shared);
    });
  application.world.contexts.AddBinder("game",
                                       [script](engine::Context& game) { game.BindValue(StandInCameras(*script)); });
  if (!script->Allows("story"))
    application.world.contexts.AddBinder(
        "game", [](engine::Context& game) { game.BindValue(std::make_shared<game::StorySetting>(false)); });
}

}  // namespace app
