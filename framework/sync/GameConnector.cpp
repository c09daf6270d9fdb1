#include "framework/sync/GameConnector.h"

#include "engine/device/Log.h"
#include "engine/device/PlayerText.h"
#include "framework/kernel/GameApplication.h"
#include "framework/scene/GeneralDialog.h"

namespace framework {

using engine::Log;

Routine GameConnector::ModuleInitializer() {
  _connectionHandler = std::make_unique<ConnectionHandler>(Kernel());
  if (!_connectionHandler->Url().empty()) StartRoutine(Handshake());
  co_return;
}

Routine GameConnector::Handshake() {
  const std::string start = GetWorld().scenes.Current();
  Log("Handshake Start ------------");
  while (_handshakeState == HandshakeLoopState::TryHandshake) {
    const ServerReply reply = co_await _connectionHandler->SendRequest(RequestType::GetVersion, {}, {},
                                                                       ConnectionHandler::Insist::WhileHeard);
    Log("HandleHandshakeResponse (result={})", engine::NameOf(reply.result));
    if (reply.IsOk()) break;
    co_await engine::Until{[this, start] { return Kernel().IsReady() && GetWorld().scenes.Current() != start; }};
    HandleErrorResponse(reply);
    co_await engine::Until{[this] { return _handshakeState != HandshakeLoopState::DisconnectedOnHold; }};
  }
  Log("Handshake end ------------");
}

void GameConnector::HandleErrorResponse(const ServerReply& reply) {
  if (reply.result == RequestResult::NoInternet)
    return ShowDialog("Connection Error", "Unable to connect with server. Check you internet connection and try again");
  const ServerErrorData error = reply.Error();
  if (error.code == 17) {
    Log("You must update your game - update initiated (url={}).", error.message);
    return ShowDialog("txt_update_title", "txt_update_text");
  }
  ShowDialog("Server under maintenance", "Server is under maintenance. Please try again in 1 hour.");
}

void GameConnector::ShowDialog(const std::string& title, const std::string& message) {
  const auto choose = [this](HandshakeLoopState next) { return [this, next] { _handshakeState = next; }; };
  const auto text = [this](const std::string& key) { return engine::PlayerText(GetWorld().machine, key); };
  const auto shown = Kernel().Services().Get<IGeneralDialogService>()->Show(
      {.title = text(title),
       .message = text(message),
       .hasCloseButton = false,
       .buttons = {{text("Retry"), choose(HandshakeLoopState::TryHandshake)},
                   {text("Continue without handshake"), choose(HandshakeLoopState::CanContinue)}}},
      true, false, false);
  _handshakeState = shown ? HandshakeLoopState::DisconnectedOnHold : HandshakeLoopState::CanContinue;
}

}  // namespace framework
