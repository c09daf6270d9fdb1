// The player's friends as the game server knows them: players who came by the same social network. Only it writes them.
//
//   if (const auto rival = friends->GetNextFriendByScore()) Show(rival->name, rival->progress.topScore);
#pragma once

#include "framework/kernel/Views.h"
#include "framework/online/economy/Progress.h"
#include "framework/online/people/Friends.h"
#include "framework/online/people/Identity.h"
#include "framework/online/people/Pictures.h"

namespace framework {

struct SocialNetworkData {
  SocialNetwork type = SocialNetwork::NoNetwork;
  std::string id;
  FIELDS(SocialNetworkData, type, id)
};

struct RelationshipStateData {
  static constexpr std::string_view GetTableName() { return "relationship_state"; }
  const std::string& GetId() const { return id; }

  std::string id;  // of the player on the game server
  std::vector<SocialNetworkData> socialNetworks;
  std::string name;
  ProgressStateData progress;
  AssetData image;
  int requestCount = 0;
  std::string timeFromLastRequest;
  FIELDS(RelationshipStateData, id, socialNetworks, name, progress, image, requestCount, timeFromLastRequest)
};

struct RelationshipsUpdateSignal : engine::Signal<> {};

// Of somebody unknown it answers with nothing.
class RelationshipStateModel : public SharedStateModel<RelationshipStateData> {
 public:
  int GetFriendCount() const { return static_cast<int>(_sharedStateItems.size()); }
  std::string GetFriendName(std::string_view id) const { return Friend(id).name; }
  int GetFriendMaxLevel(std::string_view id) const { return Friend(id).progress.maxLevel; }
  int GetFriendTopScore(std::string_view id) const { return Friend(id).progress.topScore; }
  std::string GetFriendImage(std::string_view id) const { return Friend(id).image.value; }  // its address
  std::string GetFriendFBNetworkId(std::string_view id) const;
  // Whom to beat next: the closest of those who are as good or better, or else the best of the others.
  std::optional<RelationshipStateData> GetNextFriendByScore() const;

 protected:
  bool ValidateAfterSync() override;

 private:
  RelationshipStateData Friend(std::string_view id) const {
    return GetSharedStateItem(id).value_or(RelationshipStateData());
  }

  Inject<ProgressStateModel> progressStateModel_;
  Inject<RelationshipsUpdateSignal> relationshipsUpdateSignal_;
};

// Has the faces of all friends at hand before somebody shows them.
class HandleRelationshipsUpdateCommand : public GameCommand<> {
 public:
  void Execute() override;

 private:
  Inject<RemoteImageService> remoteImageService_;
  Inject<RelationshipStateModel> relationshipStateModel_;
};

}  // namespace framework
