// Spectators along a runway: a few people, filmed once in some moments of their applause, and shown as many cards.
#pragma once

#include "app/showroom/Person.h"
#include "engine/draw/Crowd.h"

namespace app {

class Crowd : public engine::Component {
 public:
  std::shared_ptr<People> people;
  int count = 60;
  float aisle = 1.55f;                                                // from the middle to the first ones
  float length = 7;                                                   // of the runway, from this object towards +z
  engine::Color near{.93f, .81f, .88f, 1}, far{.56f, .42f, .65f, 1};  // the hall's light in front and at the back
  FIELDS(Crowd, people, count, aisle, length, near, far)

 private:
  void OnStart() override;
  engine::Routine Gather();
  void Seat(const std::shared_ptr<engine::CardSheet>& cards);
};

}  // namespace app
