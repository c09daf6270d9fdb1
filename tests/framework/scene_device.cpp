#include <SDL_events.h>
#include <SDL_keycode.h>
#include <unistd.h>

#include <filesystem>

#include "engine/run/Application.h"
#include "engine/ui/Button.h"
#include "framework/Framework.h"
#include "framework/kernel/GameApplication.h"

namespace framework {
namespace {

using engine::AlertAnswer;

class DevicePanelsTest : public testing::Test {
 protected:
  DevicePanelsTest() {
    AddFramework(game.world);
    GameApplication::CreateOrGet(game.world);
  }
  ~DevicePanelsTest() override { std::filesystem::remove_all(game.options.save); }
  void Frames(int count) {
    while (count-- > 0) game.world.RunFrame(1 / 30.f);
  }
  void Press(const char* button) {
    Frames(15);  // it has come in
    game.world.FindNamed(button)->Get<engine::Button>()->OnPointerClick({});
    Frames(15);
  }
  engine::Application game{
      {.save = std::filesystem::temp_directory_path() / ("spool-panels-" + std::to_string(getpid())),
       .data = "build/data",
       .fast = true},
      {"test", "test", "1"}};
};

TEST_F(DevicePanelsTest, TheButtonThatWasPressedIsTheAnswer) {
  std::vector<AlertAnswer> answers;
  const auto note = [&](AlertAnswer answer) { answers.push_back(answer); };
  game.device.ShowAlert({"Title", "Message", "Yes", "No"}, note);
  Frames(2);
  EXPECT_TRUE(answers.empty());
  Press("No");
  game.device.ShowAlert({"Title", "Message", "Yes"}, note);
  Press("Yes");
  EXPECT_EQ(answers, (std::vector{AlertAnswer::OtherButton, AlertAnswer::Button}));

  game.device.RequestPermission("android.permission.CAMERA", [](bool granted) { EXPECT_FALSE(granted); });
  Press("Later");
  EXPECT_FALSE(game.device.HasPermission("android.permission.CAMERA"));
}

// Whatever lies behind: a scene that ends the game on the back key, a notice that closes on Enter.
struct Behind : Component {
  int backs = 0, enters = 0;

 protected:
  void OnUpdate(float) override {
    backs += GetWorld().machine.input->IsBackReleased();
    enters += GetWorld().machine.input->IsPressed(SDLK_RETURN);
  }
};

TEST_F(DevicePanelsTest, AnAlertHasTheKeysToItselfAndASlipAfterItDoesNoHarm) {
  const auto press = [&](int key) {
    for (const auto type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{};
      event.type = type;
      event.key.keysym.sym = key;
      game.input.BeginFrame();
      game.input.Take(event);
      Frames(1);
    }
    game.input.BeginFrame();
  };
  std::vector<AlertAnswer> answers;
  const auto note = [&](AlertAnswer answer) { answers.push_back(answer); };
  game.device.ShowAlert({"Title", "Message", "Yes"}, note);
  Frames(15);
  Behind& behind = game.world.AddObject("Cover").Add<Behind>();  // it came later
  press(SDLK_RETURN);
  Frames(15);
  game.device.ShowAlert({"Title", "Message", "Yes", "No"}, note);
  Frames(15);
  press(SDLK_ESCAPE);
  press(SDLK_ESCAPE);
  Frames(10);  // it has gone
  press(SDLK_ESCAPE);
  EXPECT_EQ(answers, (std::vector{AlertAnswer::Button, AlertAnswer::Cancelled}));
  EXPECT_EQ(behind.backs + behind.enters, 0);
  Frames(30);
  press(SDLK_ESCAPE);
  press(SDLK_RETURN);
  EXPECT_EQ(behind.backs, 1);
  EXPECT_EQ(behind.enters, 1);
}

TEST_F(DevicePanelsTest, NoticesGoAwayByThemselvesAlsoWhenGameTimeStands) {
  game.world.clock.SetScale(0);
  game.device.ShowToast("Saved");
  Frames(30);
  EXPECT_NE(game.world.FindNamed("Toast"), nullptr);
  Frames(90);
  EXPECT_EQ(game.world.FindNamed("Toast"), nullptr);
}

}  // namespace
}  // namespace framework
