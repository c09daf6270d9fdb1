#include "framework/online/people/Account.h"

#include "framework/sync/ModelSync.h"

namespace framework {

template <class... Records>
void FollowAccountCommand::Clear() {
  (gameDB_->ClearSharedStateData<Records>(), ...);
  syncSharedStateSignal_->Dispatch({std::string(Records::GetTableName())...});
}

void FollowAccountCommand::Execute() {
  const std::string before = std::exchange(account_->playerId, playerInfoService_->PlayerId());
  if (before == "0" || before == account_->playerId) return;
  Clear<EventStateData, RequestStateData, RelationshipStateData, RelationshipScoreStateData>();
  if (account_->playerId != "0") Clear<LevelStateData>();  // a new account goes on with the studio that is here
}

void BindAccount(Context& main) {
  main.BindShared<AccountInUse>();
  engine::BindCommands<ModelSyncStartSignal, FollowAccountCommand>(main);
  engine::BindCommands<ModelSyncCompletedSignal, FollowAccountCommand>(main);
}

}  // namespace framework
