#include "engine/animate/Animator.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"
#include "game/player/DailyGift.h"
#include "studio/core/Popup.h"

namespace game {

class DailyGiftItemControl : public Component {
 public:
  Ref<engine::Text> coinCountText;
  Ref<engine::Picture> coinImage, bgImage;
  Ref<SceneObject> todayObj, completeObj, effect;
  std::shared_ptr<engine::Sprite> normalSprite, todaySprite;
  FIELDS(DailyGiftItemControl, coinCountText, coinImage, bgImage, todayObj, completeObj, effect, normalSprite,
         todaySprite)

  enum class State { Normal, Today, AlreadyGet };
  void Show(State state, int coins) {
    const bool isToday = state == State::Today, isOver = state == State::AlreadyGet;
    coinCountText->text = fmt::format("x{}", coins);
    bgImage->sprite = isToday ? todaySprite : normalSprite;
    coinImage->color.a = isOver ? 0.4f : 1;
    todayObj->SetActive(isToday);
    completeObj->SetActive(isOver);
    if (effect) effect->SetActive(!isOver);
    Object().Get<studio::PavoUINormalButton>()->SetEnabled(isToday);
  }
};

class DailyGiftPopup : public studio::PavoGenericPopupBase {
 public:
  std::vector<Ref<DailyGiftItemControl>> dayObj;
  Ref<engine::Picture> m_claimBtn;
  Ref<engine::Animator> standby;  // of that button
  Ref<SceneObject> later;         // there when nothing more is to be had today
  std::shared_ptr<engine::Sprite> graySprite, whiteSprite;
  FIELDS_AFTER(PavoGenericPopupBase, DailyGiftPopup, dayObj, m_claimBtn, standby, later, graySprite, whiteSprite)

 protected:
  void OnStart() override {
    PavoGenericPopupBase::OnStart();
    Fresh();
  }
  void OnFocus(bool focused) override {
    if (focused && IsInjected()) Fresh();
  }
  void OnButtonClickWithButtonName(const std::string& buttonName) override {
    if (buttonName != "claim") return;
    const SceneObject& coin = dayObj.at(static_cast<std::size_t>(gift->Today()))->coinImage->Object();
    if (!gift->Claim(glm::vec3(GetWorld().interface->MiddleOnScreen(coin), 0))) return;
    Fresh();
    StartRoutine(DelayClosePopup());
  }

 private:
  void Fresh();
  Routine DelayClosePopup() {
    co_await engine::Seconds{1.2f};
    CloseBtnClick();
  }

  Inject<DailyGift> gift;
};

void DailyGiftPopup::Fresh() {
  using enum DailyGiftItemControl::State;
  gift->Refresh();
  const bool isClaimed = gift->IsClaimed();
  const int today = gift->Today();
  int cell = 0;
  for (const Ref<DailyGiftItemControl>& day : dayObj) {
    const auto state = cell > today ? Normal : cell < today || isClaimed ? AlreadyGet : Today;
    day->Show(state, gift->CoinsIn(cell++));
  }
  m_claimBtn->sprite = isClaimed ? graySprite : whiteSprite;
  m_claimBtn->Object().Get<studio::PavoUINormalButton>()->SetEnabled(!isClaimed);
  standby->SetEnabled(!isClaimed);
  if (isClaimed) standby->GetTransform().SetLocalScale(glm::vec3(1));
  later->SetActive(isClaimed);
}

void OpenDailyGift(studio::PavoMainController& controller) {
  controller.ShowPopup("DailyGiftPopup", framework::IModalMaskType::Masked, studio::PavoAudioID::Popup_Open);
}

// ---------------------------------------------------------------- in the street

// Its button is there while a gift waits. The gift comes up by itself, after all other popups.
class DailyGiftOffer : public framework::GameView {
 public:
  Ref<SceneObject> dailyGiftObj;
  FIELDS(DailyGiftOffer, dailyGiftObj)
  OPERATIONS(DailyGiftOffer, Open)

  void Open() { OpenDailyGift(*mainController); }

 protected:
  void AddListeners() override {
    GameView::AddListeners();
    closes_ = popupClosedSignal->Connect(this, [this](const std::string&) { UpdateDailyGiftState(); });
  }
  void OnStart() override {
    GameView::OnStart();
    LookAtTheDay();
  }
  void OnFocus(bool focused) override {
    if (focused && IsInjected()) LookAtTheDay();
  }

 private:
  void LookAtTheDay() {
    UpdateDailyGiftState();
    if (!checking_.IsRunning()) checking_ = StartRoutine(CheckOpenDailyGift());
  }
  void UpdateDailyGiftState() {
    gift->Refresh();
    dailyGiftObj->SetActive(gift->HasBegun() && !gift->IsClaimed());
  }
  Routine CheckOpenDailyGift() {
    co_await engine::EndOfFrame{};
    co_await engine::Until{[this] { return !mainController->sceneSwitchControl && !mainController->isPopupShowing(); }};
    if (gift->TakeTurnToOpen()) Open();
  }

  Inject<DailyGift> gift;
  Inject<studio::PavoMainController> mainController;
  Inject<studio::PavoPopupClosedSignal> popupClosedSignal;
  engine::Running checking_;
  Connection closes_;
};

void AddDailyGift(World& world) {
  world.types.Add<DailyGiftItemControl, DailyGiftPopup, DailyGiftOffer>();
}

}  // namespace game
