// Asks the game server at the start whether this game may still use it. Nobody waits for the answer, since one can play
// without: if something is wrong, the player is told in the first scene, and may try again or play offline.
#pragma once

#include "framework/kernel/Modules.h"
#include "framework/sync/ServerRequests.h"

namespace framework {

class GameConnector : public Module {
 public:
  Routine ModuleInitializer() override;

 private:
  enum class HandshakeLoopState { TryHandshake, DisconnectedOnHold, CanContinue };

  Routine Handshake();
  void HandleErrorResponse(const ServerReply& reply);
  void ShowDialog(const std::string& title, const std::string& message);

  std::unique_ptr<ConnectionHandler> _connectionHandler;
  HandshakeLoopState _handshakeState = HandshakeLoopState::TryHandshake;
};

}  // namespace framework
