#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/run/Application.h"
#include "engine/ui/Button.h"

namespace engine {
namespace {

class DialogTest : public testing::Test {
 protected:
  ~DialogTest() override { std::filesystem::remove_all(game.options.save); }
  void Frames(int count) {
    while (count-- > 0) game.world.RunFrame(1 / 30.f);
  }
  void Press(const char* button) {
    game.world.FindNamed("Alert/Mask/Panel/Buttons")->At(button)->Get<Button>()->OnPointerClick({});
    Frames(1);
  }
  Application game{{.save = std::filesystem::temp_directory_path() / fmt::format("spool-dialogs-{}", getpid()),
                    .data = "build/data",
                    .fast = true},
                   {"test", "test", "1"}};
};

TEST_F(DialogTest, TheButtonThatWasPressedIsTheAnswer) {
  std::vector<AlertAnswer> answers;
  const auto note = [&](AlertAnswer answer) { answers.push_back(answer); };
  game.device.ShowAlert({"Title", "Message", "Yes", "No"}, note);
  Frames(2);
  EXPECT_TRUE(answers.empty());
  Press("Other");
  game.device.ShowAlert({"Title", "Message", "Yes"}, note);
  Press("Button");
  EXPECT_EQ(answers, (std::vector{AlertAnswer::OtherButton, AlertAnswer::Button}));
  EXPECT_EQ(game.world.FindNamed("Alert"), nullptr);

  game.device.RequestPermission("android.permission.CAMERA", [](bool granted) { EXPECT_FALSE(granted); });
  Press("Other");
  EXPECT_FALSE(game.device.HasPermission("android.permission.CAMERA"));
}

TEST_F(DialogTest, NoticesGoAwayByThemselvesAlsoWhenGameTimeStands) {
  game.world.clock.SetScale(0);
  game.device.ShowToast("Saved");
  Frames(30);
  EXPECT_NE(game.world.FindNamed("Toast"), nullptr);
  Frames(90);
  EXPECT_EQ(game.world.FindNamed("Toast"), nullptr);
}

}  // namespace
}  // namespace engine
