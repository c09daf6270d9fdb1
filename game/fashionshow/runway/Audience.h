// The guests of a show. Nine people are filmed once, each at all that guests do; the seats are filled with copies of
// them, and everybody claps when she likes.
#pragma once

#include "engine/draw/Crowd.h"
#include "game/fashionshow/runway/ShowData.h"
#include "studio/people/Role.h"

namespace game {

struct RunwayGuest {
  std::string head, hairColor;
  engine::Color skin;
  std::vector<std::string> clothes;
  FIELDS(RunwayGuest, head, hairColor, skin, clothes)
};
struct RunwayGuests {  // an asset
  std::vector<RunwayGuest> guests;
  FIELDS(RunwayGuests, guests)
};

// How many sit in each row, from the front: a small audience sits close.
using Rows = std::array<int, 3>;
Rows SpreadAudience(int guests, Rows seats, engine::Random& random);

// One guest.
class SpectatorControl : public framework::GameView {
 public:
  static int Moments();  // that are filmed of a person
  static void Pose(engine::Animator& person, int moment);

  void Become(std::shared_ptr<engine::CardSheet> cards, int person);

 protected:
  void AddListeners() override;
  void OnStart() override;

 private:
  enum Gesture { Standby, Clap, Whisper, Cheer };
  void Do(Gesture gesture);
  void Begin(Routine doing);
  Routine Idle();
  Routine Applaud();

  Inject<engine::Random> random;
  Inject<TShowPlayApplauseLoopSignal> playApplauseLoopSignal;
  Inject<TShowPlayStanbySignal> playStanbySignal;
  Ref<engine::Spectator> picture_;
  int first_ = 0;  // of her pictures
  engine::Running acting_;
  Connection applause_, standby_;
};

class RunwayAudience : public framework::GameView {
 public:
  std::shared_ptr<RunwayGuests> guests;
  engine::Color near{.93f, .81f, .88f, 1}, far{.56f, .42f, .65f, 1};  // the hall's light in front and at the back
  FIELDS(RunwayAudience, guests, near, far)

  void RandomAllAudience(SceneObject& stage, int count);

 private:
  void RandomAudience(SceneObject& row, int count);
  void Film();

  Inject<studio::PavoRoleControl> roles;
  Inject<engine::Random> random;
  std::vector<Ref<SpectatorControl>> m_audienceList;
};

}  // namespace game
