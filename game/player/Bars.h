// The bars with coins and level at the top of a scene: {"use": "player/Bars"}, or "player/BarsWhenNeeded" where they
// only come down while something is earned. They listen; nobody has to tell them anything.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/player/Purse.h"

namespace game {

// On what holds both bars. Popups that pay raise them above all popups.
class TopUIDepthControl : public framework::GameView {
 protected:
  void AddListeners() override;

 private:
  Inject<SetTopActiveSignal> raises_;
  Inject<SetTopEnableSignal> enables_;
  Connection raising_, enabling_;
};

// On a popup: the bars lie above it as long as it is in front.
class RaisesBars : public framework::GameView {
 protected:
  void OnEnable() override { raises_->Dispatch(true); }
  void OnDisable() override { raises_->Dispatch(false); }

 private:
  Inject<SetTopActiveSignal> raises_;
};

// What both bars have in common. One that is out of sight comes down for what it has to show, and goes again when all
// of that is over.
class RewardBar : public framework::GameView {
 protected:
  Routine ComeDown();
  void GoAgain();
  // Five copies fly from where they are, or from that point of the screen, to the target; its animator greets them.
  Routine Fly(Ref<SceneObject> original, std::optional<glm::vec2> from, Ref<SceneObject> target, std::string greeting);
  virtual void OnFlight(SceneObject& flying) {}

  static constexpr float unitsASecond = 500;  // of everything that counts up
  Inject<studio::PavoAudio> audio_;           // sounds belong to what moves, and end with it
  int effects_ = 0;                           // under way

 private:
  float Height() const { return GetTransform().LocalPosition().y; }
  void SlideTo(float height);

  Inject<engine::Random> random_;
  engine::TweenId slide_ = 0;
  bool isMove_ = false;  // it came down for an effect
};

class UICoinControl : public RewardBar {
 public:
  Ref<engine::Text> valueText;
  Ref<SceneObject> flyCoin, targetCoin;
  FIELDS(UICoinControl, valueText, flyCoin, targetCoin)

 protected:
  void AddListeners() override;
  void OnStart() override;
  void OnFlight(SceneObject& coin) override;

 private:
  void AddCoin(int before, glm::vec3 from);
  Routine ReduceCoin(int before);
  Routine FlyCoins(glm::vec3 from);
  void Show(int coins);
  void CountToGold(float seconds);

  Inject<CoinAddSignal> coinsChange_;
  Inject<GameRecordStateModel> record_;
  Inject<CoinReduceSignal> coinsSpent_;
  int shown_ = 0;
  engine::TweenId count_ = 0;
  Connection listening_, spending_;
};

// Coins that drop from somewhere and wait for a tap.
class GoldGainEffect : public studio::PavoUINormalButton {
 public:
  FIELDS_AFTER(PavoUINormalButton, GoldGainEffect)
  OPERATIONS(GoldGainEffect, MoveToCoinIcon)

  void DropDownTheFloor(glm::vec3 downPosition, int price);
  void MoveToCoinIcon();

 private:
  Inject<CurrencyDataManager> purse_;
  int m_price = 0;
};

// Where they may come to lie: anywhere between two marks.
class GoldGainEffectManager : public framework::GameView {
 public:
  Ref<SceneObject> m_leftRange, m_rightRange;
  FIELDS(GoldGainEffectManager, m_leftRange, m_rightRange)

  glm::vec3 RandomDropDownPosition() const;

 private:
  Inject<engine::Random> random_;
};

class UIExperienceContorl : public RewardBar {
 public:
  Ref<engine::Slider> m_expProgress;
  Ref<engine::Text> m_expText, m_level;
  Ref<SceneObject> m_tail, badge;  // a star, and where stars fly to
  FIELDS(UIExperienceContorl, m_expProgress, m_expText, m_level, m_tail, badge)

 protected:
  void AddListeners() override;
  void OnStart() override;

 private:
  Routine FreshExp(int before, bool isLevelUp);
  Routine Count(int level, float from, float to);
  void Show(int level, float experience);

  Inject<LevelDataManager> levels_;
  Inject<GLD_LevelsConfig> table_;
  Inject<PlayerLevelExpChangeSignal> experienceChanges_;
  Connection listening_;
};

}  // namespace game
