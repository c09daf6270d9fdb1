#include "game/map/CloseUp.h"

#include "engine/animate/Animator.h"
#include "engine/frame/World.h"
#include "engine/ui/UiTweens.h"

namespace game {

using engine::Ease;
using engine::Seconds;
using studio::PavoUINormalButton;

namespace {

constexpr float zoomSeconds = 0.7f;
constexpr const char* fireworks = "sfx/contest_fireworks";

// As far as it still fits into the window.
float NearScale(const SceneObject& house) {
  constexpr float most = 1.5f, room = 760;
  return std::min(most, room / house.GetPane()->Size().y);
}

}  // namespace

void StreetCloseUp::AddListeners() {
  GameView::AddListeners();
  clicks_ = clicked_->Connect(this, &StreetCloseUp::OnButtonClick);
  closes_ = popupClosed_->Connect(this, [this](const std::string& key) {
    if (key == "BuyBuildingPopup" && currentButton && currentButton->Data().m_unlock) StartRoutine(UnlockBuilding());
  });
}

void StreetCloseUp::OnStart() {
  GameView::OnStart();
  window_ = m_MapBuildingParent->Object().GetPane()->Size().x;
  building->GetPane()->SetAnchoredPosition(PlaceOfStreet(*studio, 1));
}

// Another size of the window leaves in its middle what was there.
void StreetCloseUp::OnUpdate(float) {
  const float window = m_MapBuildingParent->Object().GetPane()->Size().x;
  const glm::vec2 way{(window - std::exchange(window_, window)) / 2, 0};
  if (way.x == 0) return;
  building->GetPane()->SetAnchoredPosition(building->GetPane()->AnchoredPosition() + way);
  originBuildingPos += way;
  if (near_ == Near::Nothing) m_MapBuildingParent->Clamp();
}

void StreetCloseUp::OnButtonClick(PavoUINormalButton& button) {
  const std::string key = button.ButtonKey();
  if (key == "diy") StartRoutine(OnDiyClick(*button.Object().Get<DiyTransformItem>()));
  if (key == "studio") StartRoutine(OnStudioClick());
  if ((key == "buildingLock" || key == "design") && currentButton) OpenHouseOffer(GetWorld(), *currentButton);
  if ((key == "gray" && near_ == Near::House) || (key == "navigationGray" && near_ == Near::Studio)) Leave();
}

// ---------------------------------------------------------------- there and back

// Where the street lies when this stands in the middle of the window.
glm::vec2 StreetCloseUp::PlaceOfStreet(const SceneObject& thing, float scale) const {
  constexpr float pavement = 116, pavementNear = 40;
  const float middle = thing.transform.LocalPosition().x + thing.GetPane()->Area().Center().x;
  const float window = m_MapBuildingParent->Object().GetPane()->Size().x;
  const float x = window / 2 - middle * scale;
  if (scale != 1) return {x, pavementNear - pavement * scale};
  return {std::clamp(x, window - building->GetPane()->Size().x, 0.f), 0};
}

void StreetCloseUp::MoveStreet(glm::vec2 place, float scale) {
  GetWorld().tweens.MoveAnchored(*building, place, zoomSeconds).Easing(Ease::QuadInOut);
  GetWorld().tweens.Scale(*building, glm::vec3(scale), zoomSeconds).Easing(Ease::QuadInOut);
}

// The buttons go on working while they are out of sight.
void StreetCloseUp::Hold() {
  near_ = Near::Moving;
  buttons->transform.SetLocalScale(glm::vec3(0));
  m_MapBuildingParent->SetEnabled(false);
}

void StreetCloseUp::LetGo() {
  near_ = Near::Nothing;
  if (currentButton) currentButton->lock->SetActive(true);
  currentButton = nullptr;
  buttons->transform.SetLocalScale(glm::vec3(1));
  m_MapBuildingParent->SetEnabled(true);
}

Routine StreetCloseUp::ComeNear(Ref<SceneObject> thing, Ref<SceneObject> veil, Ref<SceneObject> front) {
  Hold();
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

void StreetCloseUp::Leave() {
  if (near_ == Near::House) StartRoutine(GoBack(diyGrayObj));
  if (near_ == Near::Studio) StartRoutine(GoBack(studioNavigation));
}

Routine StreetCloseUp::GoBack(Ref<SceneObject> veil) {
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

// ---------------------------------------------------------------- the studio, and the houses

Routine StreetCloseUp::OnStudioClick() {
  if (IsNear()) co_return;
  const studio::TouchBlock untouched = m_MainController->BlockTouch();
  co_await ComeNear(studio, studioNavigation, clickStudioparent);
  near_ = Near::Studio;
}

// A closed house offers itself.
Routine StreetCloseUp::OnDiyClick(Ref<DiyTransformItem> house) {
  if (IsNear()) co_return;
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

Routine StreetCloseUp::UnlockBuilding() {
  const studio::TouchBlock untouched = m_MainController->BlockTouch();
  lockObj->Find<engine::Animator>()->Play("map_lock_open");
  co_await Seconds{0.767f};
  lockObj->SetActive(false);
  audio->PlaySound(fireworks, false);
  unlockPaticle->PlayAll();
}

DiyTransformItem* StreetCloseUp::HouseOf(int id) const {
  const auto houses = building->FindAll<DiyTransformItem>();
  const auto house = std::ranges::find(houses, id, &DiyTransformItem::id);
  return house == houses.end() ? nullptr : *house;
}

Routine StreetCloseUp::Cheer(Ref<DiyTransformItem> house) {
  Hold();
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
}

}  // namespace game
