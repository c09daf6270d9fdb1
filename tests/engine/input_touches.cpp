#include <SDL.h>
#include <fmt/format.h>

#include <map>

#include "engine/input/Gestures.h"

namespace engine {
namespace {

// A screen of 1000 x 1000 pixels with 100 to the centimetre. Each frame lists the fingers that lie on it, by letter.
using Fingers = std::map<char, glm::vec2>;

SDL_Event FingerEvent(Uint32 type, char finger, glm::vec2 place) {
  SDL_Event event{};
  event.type = type;
  event.tfinger.touchId = 1;
  event.tfinger.fingerId = finger;
  event.tfinger.x = place.x / 1000;
  event.tfinger.y = 1 - place.y / 1000;
  return event;
}

class GestureTest : public testing::Test {
 protected:
  GestureTest() {
    input.SetScreen({1000, 1000}, {1000, 1000});
    gestures.SetDensity(254);
  }
  void Frame(const Fingers& now) {
    input.BeginFrame();
    for (const auto& [finger, place] : last)
      if (!now.contains(finger)) input.Take(FingerEvent(SDL_FINGERUP, finger, place));
    for (const auto& [finger, place] : now) {
      const auto before = last.find(finger);
      if (before == last.end()) input.Take(FingerEvent(SDL_FINGERDOWN, finger, place));
      if (before != last.end() && before->second != place) input.Take(FingerEvent(SDL_FINGERMOTION, finger, place));
    }
    last = now;
    gestures.Update(input, 0.1f);
  }
  // Those that go on are told as their name and start, then all that they moved, turned or opened.
  void Hear(const Gesture& gesture) {
    constexpr const char* names[] = {"tap", "drag", "swipe", "pinch", "drag2", "twist", "down", "up"};
    const char* name = names[static_cast<int>(gesture.kind)];
    auto& [movement, delta] = sums[gesture.kind];
    switch (gesture.phase) {
      case GesturePhase::None:
        heard += fmt::format("{} ", name);
        break;
      case GesturePhase::Started:
        heard += fmt::format("{}@{:.0f},{:.0f} ", name, gesture.startPosition.x, gesture.startPosition.y);
        movement = {};
        delta = 0;
        break;
      case GesturePhase::Updated:
        movement += gesture.movement;
        delta += gesture.delta;
        break;
      case GesturePhase::Ended:
        heard += fmt::format("/{}:{:.0f},{:.0f},{:.0f} ", name, movement.x, movement.y, delta);
        break;
    }
  }

  Input input;
  Gestures gestures;
  Fingers last;
  std::string heard;
  std::map<GestureKind, std::pair<glm::vec2, float>> sums;
  Connection hearing = gestures.Recognised.Connect([this](const Gesture& gesture) { Hear(gesture); });
};

TEST_F(GestureTest, AreFoundInTheTouchesOfEachFrame) {
  const struct {
    const char* what;
    std::vector<Fingers> frames;
    std::string expected;
  } cases[] = {
      {"a tap may stray a little", {{{'a', {500, 500}}}, {{'a', {520, 510}}}, {}}, "down tap up "},
      {"a slow way is a drag and no swipe",
       {{{'a', {100, 500}}},
        {{'a', {140, 500}}},
        {{'a', {160, 500}}},
        {{'a', {160, 500}}},
        {{'a', {200, 510}}},
        {{'a', {300, 500}}},
        {}},
       "down drag@100,500 /drag:140,0,0 up "},
      {"a quick way is both",
       {{{'a', {100, 500}}}, {{'a', {200, 500}}}, {{'a', {400, 500}}}, {}},
       "down drag@100,500 /drag:200,0,0 swipe up "},
      {"two fingers side by side",
       {{{'a', {100, 100}}, {'b', {300, 100}}},
        {{'a', {100, 160}}, {'b', {300, 160}}},
        {{'a', {100, 260}}, {'b', {300, 260}}},
        {}},
       "down down drag2@200,100 /drag2:0,100,0 up up "},
      {"two fingers parting",
       {{{'a', {400, 500}}, {'b', {600, 500}}},
        {{'a', {360, 500}}, {'b', {640, 500}}},
        {{'a', {300, 500}}, {'b', {700, 500}}},
        {}},
       "down down pinch@500,500 /pinch:0,0,120 up up "},
      {"two fingers turning through half a turn and on",
       {{{'a', {500, 500}}, {'b', {700, 500}}},
        {{'a', {500, 500}}, {'b', {500, 700}}},
        {{'a', {500, 500}}, {'b', {300, 500}}},
        {{'a', {500, 500}}, {'b', {500, 300}}},
        {}},
       "down down drag2@600,500 twist@600,500 /drag2:0,-200,0 /twist:0,-200,180 up up "},
      {"a second finger ends a drag, and the one that stays begins none",
       {{{'a', {100, 100}}},
        {{'a', {200, 100}}},
        {{'a', {200, 100}}, {'b', {400, 100}}},
        {{'a', {200, 100}}, {'b', {500, 100}}},
        {{'a', {200, 100}}},
        {{'a', {400, 400}}},
        {}},
       "down drag@100,100 /drag:0,0,0 down pinch@300,100 /pinch:0,0,0 up up "},
  };
  for (const auto& [what, frames, expected] : cases) {
    heard.clear();
    for (const Fingers& frame : frames) Frame(frame);
    Frame({});
    EXPECT_EQ(heard, expected) << what;
  }
}

TEST_F(GestureTest, ATouchOnTheInterfaceTakesNoPart) {
  gestures.mayBegin = [](glm::vec2 place) { return place.x > 200; };
  for (const Fingers& frame : std::vector<Fingers>{{{'a', {100, 100}}}, {{'a', {500, 100}}}, {}}) Frame(frame);
  EXPECT_EQ(heard, "");
}

TEST_F(GestureTest, DragsStartAtOnceWhenNothingIsTolerated) {
  gestures.oneFingerTolerance = 0.01f;
  for (const Fingers& frame : std::vector<Fingers>{{{'a', {100, 100}}}, {{'a', {102, 100}}}, {}}) Frame(frame);
  EXPECT_EQ(heard, "down drag@100,100 /drag:0,0,0 tap up ");
}

TEST_F(GestureTest, TheMouseWheelPinches) {
  input.BeginFrame();
  SDL_Event wheel{};
  wheel.type = SDL_MOUSEWHEEL;
  wheel.wheel.preciseY = -1;
  input.Take(wheel);
  gestures.Update(input, 0.1f);
  for (int i = 0; i < 30; ++i) Frame({});
  EXPECT_EQ(heard, "pinch@0,0 /pinch:0,0,-59 ");
}

class InputTest : public testing::Test {
 protected:
  InputTest() {
    SDL_Init(SDL_INIT_EVENTS);
    input.SetScreen({500, 250}, {1000, 500});  // a dense display
  }
  ~InputTest() override { SDL_Quit(); }
  std::string Phases() {
    std::string all;
    for (const Touch& touch : input.Touches()) all += "bm-ec"[static_cast<int>(touch.phase)];
    return all;
  }
  void Frame() {
    input.BeginFrame();
    for (SDL_Event event; SDL_PollEvent(&event);) input.Take(event);
  }
  Input input;
};

TEST_F(InputTest, AClickWithinOneFrameIsSeenToBeginAndToEnd) {
  input.PushPointer(TouchPhase::Began, {300, 400});
  input.PushPointer(TouchPhase::Moved, {310, 400});
  input.PushPointer(TouchPhase::Ended, {320, 400});
  input.PushPointer(TouchPhase::Began, {320, 400});
  std::string phases;
  for (int i = 0; i < 5; ++i) {
    Frame();
    phases += Phases() + " ";
    if (i == 0) EXPECT_EQ(input.Touches()[0].position, glm::vec2(300, 400));
    if (i == 1) EXPECT_EQ(input.Touches()[0].movement, glm::vec2(20, 0));
  }
  EXPECT_EQ(phases, "b e b - - ");
}

TEST_F(InputTest, FingersThatJoinAreFeltOnlyIfSeveralMay) {
  for (const bool several : {true, false}) {
    input.multiTouch = several;
    for (const char finger : {'a', 'b'}) {
      SDL_Event event = FingerEvent(SDL_FINGERDOWN, finger, {500, 500});
      SDL_PushEvent(&event);
    }
    Frame();
    EXPECT_EQ(Phases(), several ? "bb" : "b");
    for (const char finger : {'a', 'b'}) {
      SDL_Event event = FingerEvent(SDL_FINGERUP, finger, {500, 500});
      SDL_PushEvent(&event);
    }
    Frame();
    Frame();
    EXPECT_EQ(Phases(), "");
  }
}

TEST_F(InputTest, ALostWindowCancelsWhatIsHeld) {
  input.PushPointer(TouchPhase::Began, {300, 400});
  Frame();
  SDL_Event lost{};
  lost.type = SDL_WINDOWEVENT;
  lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&lost);
  Frame();
  EXPECT_EQ(Phases(), "c");
}

TEST_F(InputTest, KeysAndTextsArriveInOrder) {
  input.PushText("Größe, die nicht in ein einziges Ereignis passt: ääääää");
  input.PushKey(SDLK_BACKSPACE);
  input.PushText("x");
  input.PushKey(SDLK_ESCAPE);
  Frame();
  std::string typed;
  for (const Typed& one : input.Typing()) typed += one.key == SDLK_BACKSPACE ? "<" : one.text;
  EXPECT_EQ(typed, "Größe, die nicht in ein einziges Ereignis passt: ääääää<x");
  EXPECT_TRUE(input.IsBackReleased());
  Frame();
  EXPECT_FALSE(input.IsBackReleased());
  EXPECT_FALSE(input.IsHeld(SDLK_ESCAPE));
}

}  // namespace
}  // namespace engine
