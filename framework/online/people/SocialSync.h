// Links the player's account on the game server to who she is on a social network, so that she finds her studio again
// on another device.
//
//   socialSync->ConnectToNetwork({.network = SocialNetwork::PlayServices, .userId = id});
#pragma once

#include "framework/data/ConfigModels.h"
#include "framework/online/Wexo.h"
#include "framework/online/people/Friends.h"
#include "framework/online/people/Identity.h"
#include "framework/sync/ModelSync.h"

namespace framework {

struct SocialConnectData {
  SocialNetwork network = SocialNetwork::NoNetwork;
  std::string email, photoUrl, userName, userId, userToken;
  bool firstTimeConnect = false;  // nobody is linked to this studio there yet
  bool initiatedByUser = false;   // she has pressed something
};

struct SocialSyncStartedSignal : engine::Signal<> {};
struct SocialSyncCompletedSignal : engine::Signal<> {};  // this studio stays
struct SocialNetworkServerVerificationCompleteSignal : engine::Signal<SocialNetwork> {};

class SocialSync : public engine::Alive {
 public:
  // Where the identity belongs to another studio, the player is asked which one she wants.
  void ConnectToNetwork(SocialConnectData data);
  void SwitchUser(const std::string& playerId);  // "0" begins a new account

  // Both bring new rows: the friends' scores in a level, not again for a while, and the friends themselves.
  void RefreshRelationsScores(const std::string& levelConfigId);
  void RefreshRelationships();

 private:
  std::string LinkedId(SocialNetwork network) const;
  Routine Connect(SocialConnectData data);
  void OnConnected(const SocialConnectData& data, const Json& account);
  void AskWhichStudio(const std::string& other, bool initiatedByUser);
  void StoreState(const Json& state);
  bool IsDue(const std::string& levelConfigId) const;
  Routine LoadScores(std::string levelConfigId);

  bool isAsking_ = false;
  Inject<GameApplication> kernel_;
  Inject<IGameDB> gameDB_;
  Inject<ConnectionHandler> server_;
  Inject<ModelSyncService> modelSyncService_;
  Inject<QVPreferences> preferences_;
  Inject<engine::WallClock> clock_;
  Inject<WexoAudienceProvider> audience_;
  Inject<IConfigurationService> texts_;
  Inject<SocialStateModel> socialStateModel_;
  Inject<RelationshipScoreStateModel> relationshipScoreStateModel_;
  Inject<GeneralParameterConfigModel> generalParameterConfigModel_;
  Inject<SyncStatesSignal> syncStatesSignal_;
  Inject<SyncSharedStateSignal> syncSharedStateSignal_;
  Inject<SocialSyncStartedSignal> socialSyncStartedSignal_;
  Inject<SocialSyncCompletedSignal> socialSyncCompletedSignal_;
  Inject<SocialNetworkServerVerificationCompleteSignal> serverVerificationSignal_;
  Inject<RelationshipsScoresUpdateSignal> relationshipsScoresUpdateSignal_;
};

using ISocialSync = SocialSync;  // the name by which relationships ask for it

}  // namespace framework
