// Leads a model over the runway. Whoever sends her waits for one part after the other:
//
//   co_await model.GoAct(true);
//   co_await model.GoWait([this] { PlayCameraAnimation(); });
//   co_await model.GoOver(true);
#pragma once

#include "game/Fwd.h"
#include "studio/people/Role.h"

namespace game {

// Gives her the movements of the runway; she stands.
void PrepareForRunway(studio::PavoRoleEntity& role, engine::Random& random);

class RoleMoveUnit : public framework::GameView {
 public:
  Routine GoAct(bool isFirstModel);                      // to the front; the first one has the shorter way
  Routine GoWait(std::function<void()> beforeEachPose);  // three poses, never the same
  Routine GoOver(bool isLastRole);  // back: ends when the stage is free for what follows, and she goes on out of sight

 private:
  void Walk(std::span<const glm::vec2> way);
  Routine Leave(float seconds);

  Inject<engine::Random> random_;
  Ref<studio::PavoRoleEntity> role_;
  void OnRegister() override;
};

}  // namespace game
