// Somebody who comes into a bubble herself: she is made out of sight and filmed, alive, into its picture.
//
// With a phone in her hand a movement is three: "call01" she talks, "call02" she listens, "call04" she hangs up.
#pragma once

#include "engine/ui/Picture.h"
#include "game/looks/Portraits.h"

namespace game {

struct PavoStoryDialogDataModel;

class StoryFigure : public framework::GameView {
 public:
  Ref<engine::Picture> picture;
  float aside = 0;  // from the middle of her bubble
  float turn = 0;   // degrees, towards whom she talks to
  std::shared_ptr<engine::Template> phone;
  FIELDS(StoryFigure, picture, aside, turn, phone)

  float rest = 0;  // where her bubble stays, across

  void Show(const PavoStoryDialogDataModel& who);
  void Speak();
  void HangUp();

 protected:
  void OnLateUpdate(float seconds) override;
  void OnDestroy() override;

 private:
  void Film();
  void TakePhone();

  Inject<ChallengCharacterImageGraber> people_;
  Inject<engine::Random> random_;
  Ref<SceneObject> place_, iphone_;
  Ref<PavoRoleEntity> role_;
  std::string who_, movement_;
};

}  // namespace game
