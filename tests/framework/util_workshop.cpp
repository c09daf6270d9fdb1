#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/run/Application.h"
#include "framework/Framework.h"
#include "framework/util/DebugPanel.h"
#include "framework/util/LoadingConsole.h"

namespace framework {
namespace {

// The game as it ships, up to its opening scene.
class WorkshopTest : public testing::Test {
 protected:
  WorkshopTest() {
    AddFramework(game.world);
    game.world.scenes.Load("Start");
    Frames(60);
  }
  ~WorkshopTest() override { std::filesystem::remove_all(game.options.save); }
  void Frames(int count) {
    while (count-- > 0) game.world.RunFrame(1 / 30.f);
  }
  void Press(const std::string& button) {
    game.world.FindNamed("DebugCanvas/" + button)->Get<engine::Button>()->pressed();
    Frames(2);
  }
  engine::Application game{{.save = std::filesystem::temp_directory_path() / fmt::format("spool-workshop-{}", getpid()),
                            .data = "build/data",
                            .developer = true,
                            .fast = true},
                           {"test", "test", "1"}};
};

TEST_F(WorkshopTest, ThePanelShowsTheNewestOfTheLogOverAnyScene) {
  EXPECT_NE(game.world.scenes.Current(), "Start");
  Press("DebugButton");
  const DebugPanel& panel = *game.world.Find<DebugPanel>();
  EXPECT_NE(panel.log->text.find("Initialisation is done"), std::string::npos);  // from before it was opened

  for (int i = 0; i < 1000; ++i) engine::Log("a line with the number {}", i);
  Frames(2);
  EXPECT_LT(panel.log->text.size(), 16000u);
  EXPECT_TRUE(panel.log->text.ends_with("number 999\n"));

  engine::Error("a seam is open");
  Frames(2);
  EXPECT_TRUE(panel.log->text.ends_with("<b><color=red>Error</color></b>: a seam is open\n"));

  Press("DebugPanel/Buttons/Capture");  // off
  engine::Log("unheard");
  Press("DebugPanel/Buttons/Capture");
  EXPECT_TRUE(panel.log->text.ends_with("a seam is open\n"));
  Press("DebugPanel/Close");
  EXPECT_FALSE(panel.Object().IsActive());
}

TEST_F(WorkshopTest, TheLoadingConsoleTurnsThePagesOfWhatWentWrong) {
  DebugLoadingView& console = *game.world.Find<DebugLoadingView>();
  console.ToggleLogPanel();
  const std::string& shown = console.text->text;
  const std::string& page = console.currentPageText->text;

  engine::Log("all is well");
  engine::Warn("a hat is missing");
  engine::Error("0.1:Error: Shop:no shoes");
  Frames(20);
  EXPECT_EQ(shown.find("all is well"), std::string::npos);
  EXPECT_NE(shown.find("<color=#FFEB04>a hat is missing</color>"), std::string::npos);
  EXPECT_NE(shown.find("<color=#FF0000>:Error: Shop:no shoes</color>"), std::string::npos);

  console.filter->SetValue("HAT");
  console.UpdateFilter();
  EXPECT_NE(shown.find("hat"), std::string::npos);
  EXPECT_EQ(shown.find("shoes"), std::string::npos);
  console.filter->SetValue("");

  const auto fill = [&](int pages) {
    for (int i = 0; i < pages * (console.maxLines + 1); ++i) console.SetText("line");
    Frames(20);
  };
  fill(2);
  EXPECT_EQ(page, "3/3");
  console.PageLeft();
  console.SetText("the newest");
  Frames(20);
  EXPECT_EQ(page, "2/3");
  EXPECT_EQ(shown.find("the newest"), std::string::npos);
  console.PageRight();
  console.PageRight();
  Frames(20);
  EXPECT_NE(shown.find("the newest"), std::string::npos);
  fill(20);
  EXPECT_EQ(page, "8/8");
}

}  // namespace
}  // namespace framework
