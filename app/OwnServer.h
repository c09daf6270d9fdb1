// The game server that --server starts beside the game: for this run, on a free port and with the game's clock. It
// keeps what it knows beside the program, so that another player's folder (--save) is another device: the workshop's
// "Play as number" finds the first one's studio there. A script has a server of its own, makes it fail, and asks what
// it has:
//
//   server fails players/login 500          the next request of that kind, with this status
//   server fails "POST /players" cut 3      the next three are cut off in the midst of the answer; else a text answers
//   server wants 2                          clients of this version at least
//   server gone                             as when the line breaks
//   server back
//   expect server GameRecordState/gold 60   what it keeps of the player
#pragma once

#include "engine/object/Event.h"
#include "engine/run/PlayScript.h"
#include "server/GameServer.h"

namespace engine {
class Application;
}

namespace app {

class OwnServer {
 public:
  explicit OwnServer(engine::Application& application);

 private:
  void Start();
  void Obey(const engine::PlayScript::Words& words);
  std::string Answer(const engine::PlayScript::Words& about) const;

  engine::Application& application_;
  server::GameServer::Options options_;
  std::unique_ptr<server::GameServer> server_;
  engine::Connection ticking_;
};

}  // namespace app
