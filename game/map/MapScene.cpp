#include "game/map/MapScene.h"

#include "engine/animate/Animator.h"
#include "engine/frame/World.h"
#include "engine/ui/UiTweens.h"
#include "game/diy/board/ColouringBook.h"
#include "game/fashionshow/runway/Album.h"
#include "game/films/Films.h"
#include "game/map/Cheats.h"
#include "game/map/RateUs.h"
#include "game/map/orders/OrdersPopup.h"
#include "game/shell/Settings.h"

namespace game {

using engine::Ease;
using engine::Seconds;
using engine::Text;
using studio::PavoAudioID;

namespace {

constexpr float zoomSeconds = 0.7f;
constexpr const char* fireworks = "sfx/contest_fireworks";
constexpr const char* RateUsKey = "RateUsKey";

// A number in a red dot, or no dot.
void ShowCount(SceneObject& dot, int count) {
  dot.SetActive(count > 0);
  dot.At("Text")->Get<Text>()->text = std::to_string(count);
}

// How near a house comes: as far as it still fits into the window.
float NearScale(const SceneObject& house) {
  constexpr float most = 1.5f, room = 760;
  return std::min(most, room / house.GetPane()->Size().y);
}

}  // namespace

void FashionShowRunningItem::InitItem(const FashionShow& show, int index) {
  fashionShowData = show;
  Object().Get<engine::Picture>()->sprite =
      GetWorld().assets->Load<engine::Sprite>(fmt::format("btn_runningshow_{:03}", index % 4 + 1));
  m_CityName->text = texts_->Get(show->m_fashionShowCityName);
}

// ---------------------------------------------------------------- the street opens

void MapSceneManager::AddListeners() {
  GameGenericSceneBase::AddListeners();
  logos_ = doneClickSignal->Connect(this, [this](const std::string&) { ShowLogo(); });
  levels_ = playeLevelUpSignal->Connect(this, &MapSceneManager::FreshFashionShowUI);
  languages_ = languageSignal_->Connect(this, &MapSceneManager::FreshFashionShowUI);
}

void MapSceneManager::OnStart() {
  GameGenericSceneBase::OnStart();
  window_ = m_MapBuildingParent->Object().GetPane()->Size().x;
  building->GetPane()->SetAnchoredPosition(PlaceOfStreet(*studio, 1));
  ShowLogo();
  FreshFashionShowUI();
  ShowCount(*m_newShowCount, recordStateModel->NewShowCount());
}

// Another size of the window leaves in its middle what was there.
void MapSceneManager::OnUpdate(float) {
  const float window = m_MapBuildingParent->Object().GetPane()->Size().x;
  const glm::vec2 way{(window - std::exchange(window_, window)) / 2, 0};
  if (way.x == 0) return;
  building->GetPane()->SetAnchoredPosition(building->GetPane()->AnchoredPosition() + way);
  originBuildingPos += way;
  if (near_ == Near::Nothing) m_MapBuildingParent->Clamp();
}

// Her portrait as she looks now, for her profile.
void MapSceneManager::initCharacter() {
  GameGenericSceneBase::initCharacter();
  gameGlobalData->roleSprite = portraits_->GrabHeroine();
  if (gameGlobalData->roleSprite) m_AvatarImage->sprite = gameGlobalData->roleSprite;
}

void MapSceneManager::OnLoadingFinished() {
  GameGenericSceneBase::OnLoadingFinished();
  if (recordStateModel->FTUEData().IsFTUEFinished()) letters_->Dispatch();
  if (GlobalData->FrontSceneID() == PavoSceneID::TShow && !OpenFilmSaved(GetWorld(), *studio)) FollowShow();
}

// What waits for her after a show.
void MapSceneManager::FollowShow() {
  if (CanShowRateus())
    ShowRateUsPopup();
  else if (recordStateModel->FTUEData().m_CurFTUEStep > FTUEStep::Map_ChooseSecondShow)
    OpenOrders(*m_MainController);
}

void MapSceneManager::ShowLogo() {
  logoText->text = LabelName(*recordStateModel);
  logoImg->sprite = GetWorld().assets->Load<engine::Sprite>(fmt::format("logo_{:02}", recordStateModel->LogoIndex()));
  logoImg->Object().SetActive(logoImg->sprite != nullptr);
}

void MapSceneManager::FreshFashionShowUI() {
  const auto& shows = fashionDataManager->GetFashionShowDataList();
  std::vector<FashionShow> running;
  std::ranges::copy_if(shows, std::back_inserter(running),
                       [](const FashionShow& show) { return !show->m_isLock && !show->m_firstEnter; });
  ShowCount(*m_fashionShowCount, static_cast<int>(std::ranges::count_if(shows, [](const FashionShow& show) {
    return !show->m_isShowing && !show->m_isLock;
  })));
  int index = 0;
  m_FashionShowRunParent->Fill(running, [&](SceneObject& cell, const FashionShow& show) {
    cell.Get<FashionShowRunningItem>()->InitItem(show, index++);
  });
  const FashionShow current = fashionDataManager->GetCurFashionShowData();
  m_curFashionShow->SetActive(current && !current->m_firstEnter);
  if (current) m_curFashionShow->At("Text")->Get<Text>()->text = texts_->Get(current->m_fashionShowCityName);
}

// ---------------------------------------------------------------- buttons

void MapSceneManager::OnButtonClickWithButtonName(PavoUINormalButton& button, const std::string& buttonName) {
  if (buttonName == "Profile") return OpenSettings(*m_MainController);
  if (buttonName == "Catalogue") {
    recordStateModel->SetNewShowCount(0);
    ShowCount(*m_newShowCount, 0);
    return OpenCatalogue(*m_MainController);
  }
  if (buttonName == "LogoDesign") return OpenLogoDesign(*m_MainController);
  if (buttonName == "ColouringBook") return OpenColouringBook(*m_MainController);
  if (buttonName == "GM") return OpenCheats(*m_MainController);
  if (buttonName == "Films") return OpenFilms(*m_MainController);
  if (buttonName == "Dressup") return m_MainController->EnterScene(PavoSceneID::DressUp);
  if (buttonName == "Makeup") return m_MainController->EnterScene(PavoSceneID::MakeUp);

  if (buttonName == "gofashionshow") return EnterShow(dynamic_cast<FashionShowRunningItem&>(button).Show());
  if (buttonName == "CurFashionShow") return EnterShow(fashionDataManager->GetCurFashionShowData());
  if (buttonName == "FashionShows") {
    ShowFashionShowPopup();
    return report_->Dispatch(DDNAType::NewTutorialStepComplete, {39, true});
  }
  if (buttonName == "FashionShowpopClose") return CloseFashionShowPopup();

  if (buttonName == "diy") StartRoutine(OnDiyClick(*button.Object().Get<DiyTransformItem>()));
  if ((buttonName == "buildingLock" || buttonName == "design") && currentButton)
    OpenHouseOffer(GetWorld(), *currentButton);
  if (buttonName == "gray" && near_ == Near::House) StartRoutine(GoBack(diyGrayObj));
  if (buttonName == "studio") StartRoutine(OnStudioClick());
  if (buttonName == "navigationGray" && near_ == Near::Studio) StartRoutine(GoBack(studioNavigation));
}

void MapSceneManager::EnterShow(const FashionShow& show) {
  fashionDataManager->SetCurFashionShowData(show);
  m_MainController->EnterScene(PavoSceneID::FashionShowPrepartion);
}

void MapSceneManager::OnPopupClose(const std::string& key) {
  GameGenericSceneBase::OnPopupClose(key);
  if (key == "CommonVideoSavedPopup") FollowShow();
  if (key == "GameSettingPopup") ShowLogo();  // her studio may have another name now
  if (key == "BuyBuildingPopup" && currentButton && currentButton->Data().m_unlock) StartRoutine(UnlockBuilding());
}

// First what came near goes back. From the street itself no key leads away.
void MapSceneManager::OnBackButtonClick() {
  if (near_ == Near::House) StartRoutine(GoBack(diyGrayObj));
  if (near_ == Near::Studio) StartRoutine(GoBack(studioNavigation));
  if (near_ == Near::Nothing && BackSceneID != PavoSceneID::CoverPage) GameGenericSceneBase::OnBackButtonClick();
}

// ---------------------------------------------------------------- the choice of a show

void MapSceneManager::ShowFashionShowPopup() {
  GetWorld().tweens.Cancel(*fashionShowScaleParent);
  fashionShowScaleParent->transform.SetLocalScale(glm::vec3(1));
  fashionShowObj->Object().SetActive(true);
  fashionShowObj->InitData();
  audio->PlaySound(PavoAudioID::Popup_Open, false);
}

void MapSceneManager::CloseFashionShowPopup() {
  audio->PlaySound(PavoAudioID::Popup_Close, false);
  DiyTransformItem* bought =
      gameGlobalData->isAutoBuyBuilding ? HouseOf(gameGlobalData->autoBuyBuildingIndex) : nullptr;
  if (bought) bought->SetGrayActive(true);
  GetWorld().tweens.Cancel(*fashionShowScaleParent);  // closed twice
  GetWorld()
      .tweens.Scale(*fashionShowScaleParent, glm::vec3(0), 0.5f)
      .Easing(Ease::SineInOut)
      .InRealTime()
      .Then([this, house = Ref<DiyTransformItem>(bought)] {
        fashionShowObj->CloseButtonOnClick();
        fashionShowObj->Object().SetActive(false);
        if (house) StartRoutine(PlayAutoEffect(house));
      });
}

// ---------------------------------------------------------------- coming near

DiyTransformItem* MapSceneManager::HouseOf(int id) const {
  const auto houses = building->FindAll<DiyTransformItem>();
  const auto house = std::ranges::find(houses, id, &DiyTransformItem::id);
  return house == houses.end() ? nullptr : *house;
}

// Where the street lies when this stands in the middle of the window.
glm::vec2 MapSceneManager::PlaceOfStreet(const SceneObject& thing, float scale) const {
  constexpr float pavement = 116, pavementNear = 40;
  const float middle = thing.transform.LocalPosition().x + thing.GetPane()->Area().Center().x;
  const float window = m_MapBuildingParent->Object().GetPane()->Size().x;
  const float x = window / 2 - middle * scale;
  if (scale != 1) return {x, pavementNear - pavement * scale};
  return {std::clamp(x, window - building->GetPane()->Size().x, 0.f), 0};
}

void MapSceneManager::MoveStreet(glm::vec2 place, float scale) {
  GetWorld().tweens.MoveAnchored(*building, place, zoomSeconds).Easing(Ease::QuadInOut);
  GetWorld().tweens.Scale(*building, glm::vec3(scale), zoomSeconds).Easing(Ease::QuadInOut);
}

Routine MapSceneManager::ComeNear(Ref<SceneObject> thing, Ref<SceneObject> veil, Ref<SceneObject> front) {
  near_ = Near::Moving;
  ShowButtons(false);
  m_MapBuildingParent->SetEnabled(false);
  originBuildingPos = building->GetPane()->AnchoredPosition();
  const float scale = NearScale(*thing);
  MoveStreet(PlaceOfStreet(*thing, scale), scale);
  co_await Seconds{zoomSeconds};
  veil->SetActive(true);
  raised_ = thing;
  home_ = *thing->Parent();
  place_ = thing->SiblingIndex();
  raisedFrom_ = thing->GetPane()->AnchoredPosition();
  thing->Get<PavoUINormalButton>()->SetEnabled(false);
  thing->SetParent(front.Get(), engine::Stay::World);
}

Routine MapSceneManager::GoBack(Ref<SceneObject> veil) {
  near_ = Near::Moving;
  const studio::TouchBlock untouched = m_MainController->BlockTouch();
  veil->SetActive(false);
  raised_->SetParent(home_.Get(), engine::Stay::World);
  raised_->SetSiblingIndex(place_);
  raised_->transform.SetLocalScale(glm::vec3(1));
  raised_->GetPane()->SetAnchoredPosition(raisedFrom_);
  raised_->Get<PavoUINormalButton>()->SetEnabled(true);
  MoveStreet(originBuildingPos, 1);
  co_await Seconds{zoomSeconds};
  LetGo();
}

// They go on working while they are out of sight.
void MapSceneManager::ShowButtons(bool visible) {
  buttons->transform.SetLocalScale(glm::vec3(visible ? 1 : 0));
}

void MapSceneManager::LetGo() {
  near_ = Near::Nothing;
  if (currentButton) currentButton->lock->SetActive(true);
  currentButton = nullptr;
  ShowButtons(true);
  m_MapBuildingParent->SetEnabled(true);
}

Routine MapSceneManager::OnStudioClick() {
  if (near_ != Near::Nothing) co_return;
  const studio::TouchBlock untouched = m_MainController->BlockTouch();
  co_await ComeNear(studio, studioNavigation, clickStudioparent);
  near_ = Near::Studio;
}

// A closed house offers itself.
Routine MapSceneManager::OnDiyClick(Ref<DiyTransformItem> house) {
  if (near_ != Near::Nothing) co_return;
  studio::TouchBlock untouched = m_MainController->BlockTouch();
  currentButton = house;
  co_await ComeNear(house->Object(), diyGrayObj, clickDiyparent);
  const bool isOpen = house->Data().m_unlock;
  lockObj->SetActive(!isOpen);
  lockObj->transform.SetPosition(house->lock->transform.Position());
  house->lock->SetActive(false);
  lockObj->Find<engine::Animator>()->Play("map_lock");
  designs->Init(house->Data().m_diyDressData);
  co_await Seconds{zoomSeconds};
  near_ = Near::House;
  untouched.reset();
  if (!isOpen) OpenHouseOffer(GetWorld(), *house);
}

Routine MapSceneManager::UnlockBuilding() {
  const studio::TouchBlock untouched = m_MainController->BlockTouch();
  lockObj->Find<engine::Animator>()->Play("map_lock_open");
  co_await Seconds{0.767f};
  lockObj->SetActive(false);
  audio->PlaySound(fireworks, false);
  unlockPaticle->PlayAll();
}

// The choice of shows had this house opened: the street passes until it is in the middle, it is cheered, and the show
// comes back.
Routine MapSceneManager::PlayAutoEffect(Ref<DiyTransformItem> house) {
  const studio::TouchBlock untouched = m_MainController->BlockTouch();
  near_ = Near::Moving;
  ShowButtons(false);
  m_MapBuildingParent->SetEnabled(false);
  const glm::vec2 place = PlaceOfStreet(house->Object(), 1);
  building->GetPane()->SetAnchoredPosition(place + glm::vec2(500, 0));
  MoveStreet(place, 1);
  co_await Seconds{zoomSeconds};
  buildingParticleSystem->PlayAll();
  audio->PlaySound(fireworks, false);
  constexpr float colouring = 1.2f;
  engine::Fade(*house->grayImg, 0, colouring);
  co_await Seconds{colouring};
  house->SetGrayActive(false);
  co_await Seconds{2};
  buildingParticleSystem->StopAll();
  LetGo();
  ShowFashionShowPopup();
  fashionShowObj->ChangeFTUEState_MapNewMaker();
  fashionShowObj->AutoClickCity();
}

// ---------------------------------------------------------------- how do you like it?

bool MapSceneManager::CanShowRateus() const {
  constexpr int firstLevel = 3;
  if (!recordStateModel->GetState().rateusEnabled || levelDataManager->GetLevel() < firstLevel) return false;
  if (!RateUsService->ShouldShowRateUs()) return false;
  const auto asked = engine::FromIso(recordStateModel->GetString(RateUsKey));
  return !asked || clock_->Local() >= asked->time + std::chrono::hours(24);
}

void MapSceneManager::ShowRateUsPopup() {
  setTopActiveSignal->Dispatch(false);
  OpenRateUs(*m_MainController);
  const engine::CalendarFields today = clock_->Local().Fields();
  recordStateModel->SetData(RateUsKey, engine::ToIso(engine::DateTime::Of(today.year, today.month, today.day, 8)));
}

}  // namespace game
