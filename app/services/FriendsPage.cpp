#include "app/services/Pages.h"
#include "engine/frame/World.h"
#include "framework/online/economy/Goods.h"
#include "framework/online/people/PlatformPlayers.h"
#include "framework/online/people/Requests.h"
#include "framework/online/people/SocialMap.h"
#include "framework/scene/ModalViews.h"
#include "game/looks/Portraits.h"
#include "game/shell/GameCentre.h"
#include "studio/core/Localization.h"
#include "studio/ui/ItemList.h"

namespace app {
namespace {

using namespace framework;
using engine::RawPicture, engine::Text;

class FriendRow : public GameView {
 public:
  Ref<RawPicture> face;
  Ref<Text> name;
  FIELDS(FriendRow, face, name)

  void Show(const RelationshipStateData& other) {
    name->text = other.name;
    if (other.image.id.starts_with("50head/"))  // somebody of the town, who is filmed like all of them
      if (const auto filmed = portraits_->GrabFace(other.image.id)) {
        face->texture = filmed->texture;
        return;
      }
    pictures_->LoadFace(other.image).Then(this, [this](const RemoteImage& image) {
      face->texture = std::make_shared<engine::Texture>(*image);
    });
  }

 private:
  Inject<RemoteImageService> pictures_;
  Inject<game::ChallengCharacterImageGraber> portraits_;
};

// The player's friends, each with what can be sent to him, and what they have sent.
class FriendsPage : public BaseModalView {
 public:
  Ref<studio::ItemList> friends, letters;
  Ref<SceneObject> stranger;  // there while she has no friends
  Ref<SceneObject> quiet;     // there while nobody has written
  FIELDS(FriendsPage, friends, letters, stranger, quiet)
  OPERATIONS(FriendsPage, GiveToAll)

  void GiveToAll() { requestsManager_->SendAllFriendsRequest(AppRequestType::gift); }

 protected:
  void OnStart() override;
  void AddListeners() override;

 private:
  void ShowFriends();
  void ShowLetters();
  void Answer(RequestStateData letter);

  Inject<IGameDB> database_;
  Inject<game::PavoGcGpgsService> platform_;
  Inject<SocialSync> socialSync_;
  Inject<SocialSyncCompletedSignal> linked_;
  Inject<RelationshipStateModel> people_;
  Inject<RelationshipsUpdateSignal> peopleChanged_;
  Inject<RequestStateModel> requests_;
  Inject<RequestsManager> requestsManager_;
  Inject<PlayerInfoService> player_;
  Inject<RequestsChangedSignal> requestsChanged_;
  Inject<CollectGameElementsSignal> goods_;
  Inject<studio::PavoLocalization> texts_;
  Connection linking_, friendsChange_, lettersChange_;
  std::vector<Connection> answers_;
};

void FriendsPage::AddListeners() {
  BaseModalView::AddListeners();
  linking_ = linked_->Connect(this, [this] { socialSync_->RefreshRelationships(); });
  friendsChange_ = peopleChanged_->Connect(this, &FriendsPage::ShowFriends);
  lettersChange_ = requestsChanged_->Connect(this, &FriendsPage::ShowLetters);
}

void FriendsPage::OnStart() {
  BaseModalView::OnStart();
  platform_->ShowAgeGatePopup();
  for (const RequestStateData& letter : requests_->NewRequests())
    if (!requests_->HasRequestExpired(letter.id)) requests_->MarkReceivedRequest(letter.id);
  ShowFriends();
  ShowLetters();
}

void FriendsPage::ShowFriends() {
  const auto all = people_->GetAllSharedState();
  stranger->SetActive(all.empty());
  const std::string rival = people_->GetNextFriendByScore().value_or(RelationshipStateData()).id;
  friends->Fill(all, [&](SceneObject& row, const RelationshipStateData& other) {
    row.Get<FriendRow>()->Show(other);
    row.FindNamed("Rival")->SetActive(other.id == rival);
    for (SendRequestView* send : row.FindAll<SendRequestView>(engine::Search::All)) send->SetFriend(other.id);
  });
}

void FriendsPage::ShowLetters() {
  auto received = requests_->GetAllSharedState();
  std::erase_if(received, [me = player_->PlayerId()](const RequestStateData& letter) {
    return letter.receiver != me || !letter.IsOpen();
  });
  quiet->SetActive(received.empty());
  answers_.clear();
  letters->Fill(received, [this](SceneObject& row, const RequestStateData& letter) {
    row.Get<FriendRow>()->Show(people_->GetSharedStateItem(letter.sender).value_or(RelationshipStateData()));
    row.FindNamed("Words")->Get<Text>()->text = texts_->Get("txt_friends_" + std::string(engine::NameOf(letter.type)));
    auto& button = *row.Find<studio::PavoUINormalButton>();
    if (letter.type == AppRequestType::gift) button.Object().Find<studio::PavoLocalizeView>()->SetKey("txt_gift_claim");
    answers_.push_back(button.OnClickEvent.Connect(this, [this, letter](auto&) { Answer(letter); }));
  });
}

// Whoever asks for help gets a gift; a gift is a coin or two.
void FriendsPage::Answer(RequestStateData letter) {
  const auto together = database_->SaveTogether();
  if (!requests_->ClaimReceivedRequest(letter.id)) return;
  if (letter.type == AppRequestType::gift) goods_->Dispatch({GameElementData::CreateCurrency(CurrenciesType::soft, 5)});
  if (letter.type == AppRequestType::askFor) requestsManager_->SendRequest({letter.sender}, AppRequestType::gift);
}

// The stops of a journey, the first level first.
class LevelMap : public GameView, public IMapImagesDisplayer {
 public:
  std::vector<Ref<SceneObject>> stops;
  FIELDS(LevelMap, stops)

  void DisplayImageForLevel(int level, const RemoteImage& image) override {
    SceneObject& stop = *stops[std::min<std::size_t>(level, stops.size()) - 1];
    stop.FindNamed("Person")->SetActive(true);
    stop.Find<RawPicture>()->texture = std::make_shared<engine::Texture>(*image);
  }
};

}  // namespace

void AddFriendsPage(engine::World& world) {
  world.types.Add<FriendRow, FriendsPage, LevelMap>();
}

}  // namespace app
