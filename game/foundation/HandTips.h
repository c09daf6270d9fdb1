// The hand that points at what comes next. One serves the whole game: it moves under whatever it points at.
//
//   GameHandTipManage::Create(world).Show(*playButton);
#pragma once

#include "engine/ui/Picture.h"
#include "framework/kernel/Views.h"
#include "game/Fwd.h"

namespace game {

class GameHandTipManage : public Component {
 public:
  static GameHandTipManage* Instance(const World& world);  // null when there is none
  static GameHandTipManage& Create(World& world);          // the one there is, else a new one

  void Show(SceneObject& parent);  // at its middle
  void Show(SceneObject& parent, glm::vec3 position, float angle);
  void Hide() { Object().SetActive(false); }
  void Clean() { Object().Destroy(); }
};

// A hand of a scene's own that goes along a way, some times, and then says that it has finished. Each answers to its
// number.
struct GameHandTipShowSignal : engine::Signal<int, bool, const std::vector<glm::vec3>&> {};  // true: local points
struct GameHandTipHideSignal : engine::Signal<int> {};
struct GameHandTipFinishSignal : engine::Signal<int> {};

class PavoHandTipView : public framework::GameView {
 public:
  int selfIndex = 0, moveNum = 3;
  float timeDuration = 1;                // of one way
  Ref<SceneObject> moveParentObj;        // what moves; the view's own object, if not said
  bool playHandAnimFirst = false;        // it presses before each way
  Ref<engine::Picture> targetHandImage;  // which then shows these
  std::vector<std::shared_ptr<engine::Sprite>> animSprites;
  float changeHandTipSpriteDuration = 0.2f;
  Ref<SceneObject> arrawTrans, circleTipTrans;  // at the beginning and at the end of the way
  FIELDS(PavoHandTipView, selfIndex, moveNum, timeDuration, moveParentObj, playHandAnimFirst, targetHandImage,
         animSprites, changeHandTipSpriteDuration, arrawTrans, circleTipTrans)

 protected:
  void AddListeners() override;

 private:
  void Show(int index, bool local, const std::vector<glm::vec3>& points);
  void Hide(int index);
  Routine Play(std::vector<glm::vec3> points);  // in the world
  Routine Press();

  Inject<GameHandTipShowSignal> handTipShowSignal;
  Inject<GameHandTipHideSignal> handTipHideSignal;
  Inject<GameHandTipFinishSignal> handTipFinishSignal;
  engine::Running run_;
  Connection shows_, hides_;
};

}  // namespace game
