// Who the player is on the game server and on social networks.
#pragma once

#include "framework/data/Elements.h"
#include "framework/data/Models.h"
#include "framework/kernel/Settings.h"

namespace framework {

enum class SocialNetwork { NoNetwork, Facebook, GameCenter, PlayServices };
ENUM_NAMES(SocialNetwork, NoNetwork, Facebook, GameCenter, PlayServices)

// As players know it.
constexpr const char* GetSocialNetworkName(SocialNetwork network) {
  constexpr const char* names[] = {"No Network", "facebook", "Game Center", "Google Play"};
  return names[static_cast<int>(network)];
}

struct SocialImageReadySignal : engine::Signal<const std::string& /*address*/> {};

struct SocialStateData {
  static constexpr std::string_view GetStateName() { return "socialState"; }

  std::string playerId, playerName, facebookId, facebookName, gameCenterId, googlePlayId, email;
  AssetData profileImage{.assetType = AssetType::String};
  std::vector<GenericPropertyData> properties;
  FIELDS(SocialStateData, playerId, playerName, facebookId, facebookName, gameCenterId, googlePlayId, email,
         profileImage, properties)

  using Text = std::string SocialStateData::*;
  static Text IdOn(SocialNetwork network) {  // null for no network
    constexpr Text ids[] = {nullptr, &SocialStateData::facebookId, &SocialStateData::gameCenterId,
                            &SocialStateData::googlePlayId};
    return ids[static_cast<int>(network)];
  }
  std::string GetNetworkUserId(SocialNetwork network) const {
    const Text id = IdOn(network);
    return id ? this->*id : "";
  }
  static SocialNetwork GetNetworkFromString(const std::string& text) {
    return engine::ByName<SocialNetwork>(text).value_or(SocialNetwork::NoNetwork);
  }
};

// Each change saves at once and answers whether that went well.
class SocialStateModel : public StateModel<SocialStateData> {
 public:
  const std::string& GetPlayerId() const { return _data.playerId; }
  bool SetPlayerId(std::string id) { return Store(_data.playerId, std::move(id)); }
  const std::string& GetPlayerName() const { return _data.playerName; }
  bool SetPlayerName(std::string name) { return Store(_data.playerName, std::move(name)); }
  const std::string& GetFacebookId() const { return _data.facebookId; }
  bool SetFacebookId(std::string id) { return Store(_data.facebookId, std::move(id)); }
  const std::string& GetFacebookName() const { return _data.facebookName; }
  bool SetFacebookName(std::string name) { return Store(_data.facebookName, std::move(name)); }
  const std::string& GetGameCenterId() const { return _data.gameCenterId; }
  bool SetGameCenterId(std::string id) { return Store(_data.gameCenterId, std::move(id)); }
  const std::string& GetGooglePlayId() const { return _data.googlePlayId; }
  bool SetGooglePlayId(std::string id) { return Store(_data.googlePlayId, std::move(id)); }
  const std::string& GetEmail() const { return _data.email; }
  bool SetEmail(std::string email) { return Store(_data.email, std::move(email)); }

  std::string GetNetworkUserId(SocialNetwork network) const { return _data.GetNetworkUserId(network); }
  bool SetNetworkUserId(SocialNetwork network, std::string userId);

  bool HasProfileImage() const { return !_data.profileImage.value.empty(); }
  AssetData GetProfileImage() const { return _data.profileImage; }
  bool SetProfileImage(AssetData img);  // of type Image

  // A login that the player began may end after the game was closed.
  bool WaitingForSocialLogin() const { return preferences_->GetValue(waitingKey, false); }
  void SetWaitingForSocialLogin(bool waits) { preferences_->SetValue(waitingKey, waits); }

 protected:
  void PerformAfterSync() override;

 private:
  static constexpr const char* waitingKey = "WaitingForSocialLogin";
  Inject<QVPreferences> preferences_;
  Inject<SocialImageReadySignal> socialImageReadySignal_;
};

}  // namespace framework
