#include "app/OwnServer.h"

#include "app/Questions.h"
#include "engine/run/Application.h"

namespace app {

OwnServer::OwnServer(engine::Application& application) : application_(application) {
  const std::filesystem::path& data = application.paths.data;
  const bool isPlayed = application.options.play.empty();
  options_ = {.file = (isPlayed ? data.parent_path() : application.paths.player) / "server.db",
              .rules = {.content = data / "server", .pictures = data / "resources", .opensToAll = true}};
  Start();
  // Set when all answers of a frame are there, so that runs by script repeat exactly.
  ticking_ = application.world.steps.messages.Connect([this] {
    if (server_) server_->SetTime(application_.wallClock.Utc());
  });
  if (engine::PlayScript* script = application.Script()) {
    script->AddStep("server", [this](const auto& words) { Obey(words); });
    script->AddProbe("server", [this](const auto& about) { return Answer(about); });
  }
}

void OwnServer::Start() {
  options_.time = application_.wallClock.Utc();
  server_ = std::make_unique<server::GameServer>(options_);
  application_.world.machine.server = server_->Address();
  options_.port = server_->Port();
}

void OwnServer::Obey(const engine::PlayScript::Words& words) {
  const std::string& order = words.empty() ? "" : words[0];
  if (order == "gone") return server_.reset();
  if (order == "back") return Start();
  if (!server_ || words.size() < 2) throw std::runtime_error("expected gone, back, wants VERSION or fails REQUEST HOW");
  if (order == "wants") return server_->Change([&](server::Rules& rules) { rules.oldestClient = std::stod(words[1]); });
  server::Fault fault{.request = words[1], .times = words.size() > 3 ? std::stoi(words[3]) : 1};
  const std::string how = words.size() > 2 ? words[2] : "500";
  const bool isStatus = how.find_first_not_of("0123456789") == std::string::npos;
  if (isStatus) fault.status = std::stoi(how);
  fault.cut = how == "cut";
  if (!isStatus && !fault.cut) fault.body = how;
  server_->Fail(fault);
}

std::string OwnServer::Answer(const engine::PlayScript::Words& about) const {
  if (!server_ || about.empty()) return "nothing";
  const std::string& path = about.front();
  const std::size_t name = std::min(path.find('/'), path.size());
  const auto player = std::stoll(application_.preferences.Text("playerId", "0"));
  const auto record = server_->Find(player, "playerData", path.substr(0, name));
  return record ? ValueAt(*record, path.substr(std::min(name + 1, path.size()))) : "nothing";
}

}  // namespace app
