#include <SDL_events.h>

#include "engine/draw/Sprite.h"
#include "engine/input/Input.h"
#include "game/map/Decorations.h"
#include "tests/game/player_game.h"

namespace game {
namespace {

using engine::DateTime;

// A street of one drawing, opened at some time of the day.
class StreetByTheClock : public PlayerGame {
 protected:
  StreetByTheClock() {
    assets.AddLoader<engine::Sprite>([](const std::string& path) {
      auto sprite = std::make_shared<engine::Sprite>();
      sprite->name = path;
      return sprite;
    });
  }
  void Open(int hour, int minute, int second) {
    clock->FollowFrames(DateTime::Of(2026, 1, 1, hour, minute, second));
    SceneObject& town = world.AddObject("Town");
    sky = town.AddChild("Sky").Add<engine::Picture>();
    sky->sprite = assets.Load<engine::Sprite>("day");
    auto& looks = town.Add<MapUIStateControl>();
    looks.drawings = {{"day", "night"}};
    looks.dusk = town.AddChild("Dusk").Add<engine::Picture>();
    looks.dusk->color.a = 0;
    Pass(0.1f);
  }
  void Pass(float seconds) {
    constexpr float frame = 0.05f;
    for (float passed = 0; passed < seconds; passed += frame) {
      clock->Advance(frame);
      world.RunFrame(frame);
    }
  }
  Ref<engine::Picture> sky;
};

TEST_F(StreetByTheClock, ShowsTheHourItOpensAt) {
  struct Case {
    int hour, minute, second;
    const char* look;
  };
  constexpr Case cases[] = {{6, 59, 50, "night"}, {7, 30, 0, "day"}, {18, 59, 50, "day"}, {19, 30, 0, "night"}};
  for (const auto& [hour, minute, second, look] : cases) {
    Open(hour, minute, second);
    EXPECT_EQ(sky->sprite->name, look) << hour << ":" << minute;
  }
}

TEST_F(StreetByTheClock, DuskPassesOverItWhenTheHourStrikes) {
  Open(18, 59, 59);
  Pass(2);
  EXPECT_EQ(sky->sprite->name, "day") << "it is still getting dark";
  Pass(6);
  EXPECT_EQ(sky->sprite->name, "night");
}

TEST_F(StreetByTheClock, DevelopersSeeAnyHourAtAKey) {
  world.machine.input = std::make_shared<engine::Input>();
  world.machine.developer = true;
  Open(12, 0, 10);
  const auto press = [this](int key) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = key;
    world.machine.input->BeginFrame();
    world.machine.input->Take(event);
    Pass(0.05f);
    world.machine.input->BeginFrame();
  };
  press(SDLK_s);
  Pass(1);
  EXPECT_EQ(sky->sprite->name, "night");
  press(SDLK_q);
  EXPECT_EQ(sky->sprite->name, "night") << "it only dawns";
  Pass(6);
  EXPECT_EQ(sky->sprite->name, "day");
}

TEST_F(StreetByTheClock, WhoLeavesItComesInAgainAtTheOtherEnd) {
  struct Case {
    float speed, from, to;
  };
  constexpr Case cases[] = {{100, 1195, -200}, {-100, -195, 1200}, {100, 500, 510}};
  for (const auto& [speed, from, to] : cases) {
    SceneObject& walker = world.AddObject("Walker");
    walker.AddPane().SetAnchoredPosition({from, 0});
    auto& walk = walker.Add<MapPeopleWalkAimation>();
    walk.speed = speed;
    walk.length = 1000;
    Pass(0.1f);
    EXPECT_NEAR(walker.GetPane()->AnchoredPosition().x, to, 10) << "from " << from;
  }
}

TEST_F(StreetByTheClock, SomebodyElseComesInEachTimeAndChangesNothingForTheGame) {
  engine::Random untouched = *random;
  SceneObject& walker = world.AddObject("Walker");
  walker.AddPane();
  std::vector<Ref<engine::Picture>> hats;
  for (const char* hat : {"Cap", "Bonnet", "Crown"}) hats.emplace_back(walker.AddChild(hat).Add<engine::Picture>());
  auto& walk = walker.Add<MapPeopleWalkAimation>();
  walk.speed = 10'000;
  walk.length = 100;
  walk.looks = {{hats, {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}};
  std::set<std::string> seen;
  for (int i = 0; i < 40; ++i) {
    Pass(0.05f);
    std::string look;
    for (const auto& hat : hats)
      if (hat->Object().IsSelfActive()) look += hat->Object().Name() + engine::ToText(hat->color);
    seen.insert(look);
  }
  EXPECT_GT(seen.size(), 5u);
  EXPECT_EQ(random->Integer(0, 1'000'000), untouched.Integer(0, 1'000'000));
  EXPECT_EQ(random->FreshSeed(), untouched.FreshSeed());
}

}  // namespace
}  // namespace game
