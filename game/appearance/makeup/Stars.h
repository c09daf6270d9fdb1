// Gold stars for make-up that was tried for the first time: they jump up at the bottom of the screen, and fly to the
// bar when the player taps them or wipes over them, at last by themselves.
#pragma once

#include "engine/object/Template.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"
#include "game/player/Progress.h"

namespace game {

// One star.
class GameGoldMoveView : public framework::GameView, public engine::ClickHandler, public engine::DragHandler {
 public:
  void Begin(int value, Ref<SceneObject> target);  // what it adds to the bar
  void FlyToTarget();

  void OnPointerClick(const engine::PointerEvent&) override { FlyToTarget(); }
  bool DragsAtOnce() const override { return true; }
  void OnDrag(const engine::PointerEvent& event) override;  // takes the others on the way, too

 private:
  Routine Wait();

  Inject<GoldFlyToScoreBarFinishSignal> goldFlyToScoreBarFinishSignal;
  Inject<studio::PavoAudio> audio_;
  Ref<SceneObject> target_;
  int value_ = 0;
  bool isPlaingAni = false;  // on its way to the bar
  engine::Running waiting_;
};

// Makes them, below its own object, until they were worth a full bar.
class GameGenerateStarView : public framework::GameView {
 public:
  std::shared_ptr<engine::Template> star;
  std::vector<glm::vec2> starRange;  // for each star: from where to where it may stand
  Ref<SceneObject> target;
  FIELDS(GameGenerateStarView, star, starRange, target)

  static std::vector<int> Share(int value, int count);  // among the stars

 protected:
  void AddListeners() override;

 private:
  Routine GenerateArrayStar(std::vector<int> values);

  Inject<GenerateStarSingal> generateStarSingal;
  Inject<engine::Random> random_;
  Inject<studio::PavoAudio> audio_;
  int allValue = 0;
  Connection requests_;
};

class GoldScoreBarView : public framework::GameView {
 public:
  static constexpr int MAX_VALUE = 100;

  Ref<engine::Slider> Progress;
  Ref<engine::Text> TextScore;
  Ref<SceneObject> TargetGold;  // where stars fly to
  FIELDS(GoldScoreBarView, Progress, TextScore, TargetGold)

 protected:
  void AddListeners() override;
  void OnStart() override { Show(0); }

 private:
  void setValue(int add);
  void Show(float share);

  Inject<GoldFlyToScoreBarFinishSignal> arrivals_;
  Inject<GoldScoreBarResetSignal> resets_;
  Inject<FinishedStarCompleteSignal> finishedStarCompleteSignal;
  int value = 0;
  engine::TweenId filling_ = 0;
  Connection arriving_, resetting_;
};

}  // namespace game
