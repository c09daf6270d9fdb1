// Messages between friends: an invitation, a gift, a plea for help. A request is a row that lies with both players; the
// next upload takes it to the game server, and that to the friend.
//
//   requests->SendRequest({friendId}, AppRequestType::gift);
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "framework/data/ConfigModels.h"
#include "framework/online/live/EventSystem.h"
#include "framework/online/people/Relationships.h"
#include "framework/sync/NetworkCheck.h"
#include "framework/sync/PlayerInfo.h"

namespace framework {

enum class AppRequestType { invite, gift, askFor, failed };  // the last: there is none
ENUM_NAMES(AppRequestType, invite, gift, askFor, failed)
enum class RequestStatus { Sent, Received, Claimed, Expired };
ENUM_NAMES(RequestStatus, Sent, Received, Claimed, Expired)

struct RequestStateData {
  static constexpr std::string_view GetTableName() { return "request_state"; }
  const std::string& GetId() const { return id; }
  bool IsOpen() const { return status == RequestStatus::Sent || status == RequestStatus::Received; }

  std::string id, sender, receiver;  // the last two are players of the game server
  std::string requestNetworkId;      // the sender on the social network
  AppRequestType type = AppRequestType::invite;
  RequestStatus status = RequestStatus::Sent;
  std::vector<GenericPropertyData> data;
  std::string createDate;
  FIELDS(RequestStateData, id, sender, receiver, requestNetworkId, type, status, data, createDate)
};

struct RequestReceivedSignal : engine::Signal<const std::vector<RequestStateData>&> {};
struct RequestsChangedSignal : engine::Signal<> {};  // new ones, or another status of one

class RequestStateModel : public SharedStateModel<RequestStateData> {
 public:
  using Requests = std::vector<RequestStateData>;

  std::optional<RequestStateData> GetAppRequestData(std::string_view id) const;  // an unknown id is told in the log
  bool RequestExists(std::string_view id) const { return GetAppRequestData(id).has_value(); }
  std::string GetSender(std::string_view id) const { return Request(id).sender; }
  std::string GetReceiver(std::string_view id) const { return Request(id).receiver; }
  std::string GetCreateDate(std::string_view id) const { return Request(id).createDate; }
  std::string GetType(std::string_view id) const;
  RequestStatus GetStatus(std::string_view id) const;  // Expired when there is none
  AppRequestType GetRequestType(std::string_view sender) const;
  bool CheckRequestStatus(std::string_view id, RequestStatus status) const;
  bool IsPlayerID(std::string_view friendID) const;

  Requests NewRequests() const;  // to the player, and not looked at yet
  int NewRequestsCount() const { return static_cast<int>(NewRequests().size()); }
  bool HasNewRequests() const { return NewRequestsCount() > 0; }

  bool CreateAppRequest(const std::vector<std::string>& receiverIds, AppRequestType type);  // and notifies them
  void SendFBNotification(AppRequestType type, const std::vector<std::string>& recepients);

  // Each saves at once and answers whether that went well.
  bool UpdateAppRequestStatus(std::string_view id, RequestStatus newStatus);
  bool MarkReceivedRequest(std::string_view id) { return UpdateAppRequestStatus(id, RequestStatus::Received); }
  bool ClaimReceivedRequest(std::string_view id);  // true once: what it brings is given then
  bool HasRequestExpired(std::string_view id);     // one that has is marked

 protected:
  bool ValidateAfterSync() override;

 private:
  RequestStateData Request(std::string_view id) const { return GetAppRequestData(id).value_or(RequestStateData()); }
  std::string NewId(AppRequestType type) const;

  Inject<ServerTime> serverTime_;
  Inject<engine::Random> random_;
  Inject<PlayerInfoService> playerInfoService_;
  Inject<ISocialNetworkService> socialNetworkService_;
  Inject<RelationshipStateModel> relationshipStateModel_;
  Inject<GeneralParameterConfigModel> generalParameterConfigModel_;
  Inject<RequestReceivedSignal> requestReceivedSignal_;
  Inject<RequestsChangedSignal> requestsChangedSignal_;
};

class OnRequestReceivedCommand : public GameCommand<const std::vector<RequestStateData>&> {
 public:
  void Execute(const std::vector<RequestStateData>&) override { Log("Execute"); }
};

// For views. To each friend there is one open request of a type at most.
class RequestsManager : public Tagged {
 public:
  using Ids = std::vector<std::string>;

  int SendRequest(const Ids& friendIds, AppRequestType requestType);  // how many were sent
  void SendAllFriendsRequest(AppRequestType type);
  bool HasOpenRequest(std::string_view friendId, AppRequestType type) const;
  void UpdateRequestStatus(std::string_view friendId, RequestStatus newStatus);  // of what came from this friend
  bool IsPlayerID(std::string_view friendID) const { return requestStateModel_->IsPlayerID(friendID); }
  bool CheckStatus(std::string_view id, RequestStatus status) const {
    return requestStateModel_->CheckRequestStatus(id, status);
  }
  Ids RequestsReceivedMessages() const { return Senders(AppRequestType::askFor); }  // who asks for help
  Ids RequestClaimMessages() const { return Senders(AppRequestType::gift); }        // whose gifts wait

 private:
  Ids Senders(AppRequestType type) const;
  Inject<RequestStateModel> requestStateModel_;
  Inject<RelationshipStateModel> relationshipStateModel_;
  Inject<PlayerInfoService> playerInfoService_;
};

// A button for one friend. It is only there for players who are signed in, and never for the player herself.
class SendRequestView : public MainView {
 public:
  Ref<engine::Button> sendRequestButton;
  Ref<SceneObject> requestSent, requestAvailable;
  AppRequestType requestType = AppRequestType::invite;
  std::vector<std::string> friendID;
  FIELDS(SendRequestView, sendRequestButton, requestSent, requestAvailable, requestType, friendID)

  void SetFriend(std::string id);  // for lists of friends

 protected:
  void OnRegister() override;
  void AddListeners() override;

 private:
  bool IsForAFriend() const;
  void OnClick();
  void Show();

  Inject<RequestsManager> requestManager;
  Inject<NetworkCheck> networkCheck;
  Inject<ISocialService> socialService;
  Inject<SoundManager> soundManager;
  Inject<RequestsChangedSignal> requestsChangedSignal;
  Inject<NetworkConnectionChangedSignal> networkConnectionChangedSignal;
  Connection presses_, requests_, line_;
};

enum class MessagesViewCounterType { Events, Requests, All };
ENUM_NAMES(MessagesViewCounterType, Events, Requests, All)

// Counts what waits for the player: events that have ended, and requests.
class MessagesView : public MainView {
 public:
  Ref<engine::Text> newCounter;
  MessagesViewCounterType messagesType = MessagesViewCounterType::All;
  std::vector<Ref<SceneObject>> newMessagesArrivedUI, noNewMessagesUI;
  FIELDS(MessagesView, newCounter, messagesType, newMessagesArrivedUI, noNewMessagesUI)

 protected:
  void OnRegister() override;
  void AddListeners() override;

 private:
  int Count() const;
  void Show();
  Routine WatchEvents();

  Inject<RequestStateModel> requestsStateModel;
  Inject<RequestsChangedSignal> requestsChangedSignal;
  Inject<EventSystemService> eventSystemService;
  Inject<EventEndedSignal> eventEndedSignal;
  Inject<EventConcludedSignal> eventConcludedSignal;
  Connection requests_, ends_, conclusions_;
};

void BindRequests(Context& main);

}  // namespace framework
