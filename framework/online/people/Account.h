// Events, letters and friends belong to an account of the game server. When another one takes its place they go.
#pragma once

#include "framework/online/live/Events.h"
#include "framework/online/people/Requests.h"
#include "framework/sync/PlayerInfo.h"

namespace framework {

struct AccountInUse {
  std::string playerId = "0";  // none yet
};

// For whenever the account may have changed.
class FollowAccountCommand : public engine::Command<> {
 public:
  void Execute() override;

 private:
  template <class... Records>
  void Clear();

  Inject<AccountInUse> account_;
  Inject<PlayerInfoService> playerInfoService_;
  Inject<IGameDB> gameDB_;
  Inject<SyncSharedStateSignal> syncSharedStateSignal_;
};

void BindAccount(Context& main);

}  // namespace framework
