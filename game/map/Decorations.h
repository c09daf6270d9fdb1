// What brings the street to life: day and night, people, cars, and the doors of the studio.
#pragma once

#include "engine/device/Random.h"
#include "engine/ui/Picture.h"
#include "game/Fwd.h"
#include "studio/core/Buttons.h"

namespace game {

// The street goes by the clock of the device: from seven to seven it is day. When that changes while she looks, dusk or
// dawn passes over it. Developers have a key for each: Q for dawn, A for the day, W for dusk, S for the night.
class MapUIStateControl : public framework::GameView {
 public:
  struct Drawing {
    std::string day, night;
    FIELDS(Drawing, day, night)
  };
  std::vector<Drawing> drawings;
  Ref<engine::Picture> dusk;  // over all of them
  FIELDS(MapUIStateControl, drawings, dusk)

 protected:
  void OnStart() override;
  void OnUpdate(float seconds) override;

 private:
  void ListenToKeys();
  void CheckMapState();
  void Apply(bool night);
  Routine PlayAnimation(bool night);

  Inject<engine::WallClock> clock_;
  bool isNight = false;  // the look that is there; content has the day's
  bool isPlayAnimation = false;
  std::optional<bool> chosen_;  // by a key, whatever the hour
};

// Strolls along the street; who comes in at its other end is somebody else.
class MapPeopleWalkAimation : public Component {
 public:
  struct Look {
    std::vector<Ref<engine::Picture>> oneOf;  // of these drawings she has one,
    std::vector<engine::Color> colors;        // in one of these colours
    FIELDS(Look, oneOf, colors)
  };
  float speed = 40, length = 0;  // units a second; below 0 to the left
  std::vector<Look> looks;
  FIELDS(MapPeopleWalkAimation, speed, length, looks)

 protected:
  void OnStart() override;
  void OnUpdate(float seconds) override;

 private:
  void BecomeSomebody();

  engine::Random random_;  // her own, so that whoever walks by changes no letter and no show
};

// Drives along the street and comes back at its other end. A tapped one stops short and races away.
class CarAnimationControl : public studio::PavoUINormalButton {
 public:
  float speed = 100, length = 0;  // units a second; below 0 to the left
  FIELDS_AFTER(PavoUINormalButton, CarAnimationControl, speed, length)

 protected:
  void OnUpdate(float seconds) override;
  void OnClick() override;

 private:
  Routine PlayCarAnimation();

  bool autoMove = true;
  bool isClick = false;  // until it has left the street
};

// Buttons that spring up one after the other, whenever their panel opens.
class NavigationItemAnimationControl : public Component {
 public:
  std::vector<Ref<SceneObject>> buttons;
  FIELDS(NavigationItemAnimationControl, buttons)

 protected:
  void OnEnable() override;
};

void AddDecorations(World& world);

}  // namespace game
