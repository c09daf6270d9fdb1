#include "engine/device/Device.h"
#include "engine/device/LateFiles.h"
#include "framework/data/StateModels.h"
#include "kernel_game.h"

namespace framework {
namespace {

struct Messages : engine::Device {
  void ShowAlert(const engine::Alert& alert, AlertReply reply) override {
    ++alerts;
    text += alert.message;
    reply(engine::AlertAnswer::Cancelled);
  }
  std::string LanguageTag() const override { return "fr-CA"; }
  void ShowToast(std::string_view) override { ++toasts; }
  std::string text;
  int alerts = 0, toasts = 0;
};

class DataStart : public KernelGame {
 protected:
  DataStart() {
    world.machine.device = messages;
    const auto database = data.Open();
    database->UpdateState("settingsState", R"({"language":"fr"})");
  }
  std::shared_ptr<Messages> messages = std::make_shared<Messages>();
};

TEST_F(DataStart, ThePlayerIsToldOfARepairInHerLanguageAndGoesOn) {
  engine::WriteFile(data.paths.data / "resources/GameLocalization.csv",
                    "KEY,language_en,language_fr\ntxt_repair_found,It is back,La revoilà\n");
  data.Open();  // leaves a copy of what was saved
  engine::WriteFile(data.file, "rubbish");
  Start();
  Frames(8);
  EXPECT_EQ(world.scenes.Current(), "Cover");
  EXPECT_NE(messages->text.find("La revoilà"), std::string::npos) << messages->text;
  EXPECT_EQ(world.contexts.First()->Get<SettingsStateModel>()->Language(), "fr");
  EXPECT_TRUE(world.contexts.First()->Get<GameStateModel>()->GameStarted());
}

TEST_F(DataStart, AFullDiskIsToldOnceAndTheGameSavesAsSoonAsItCan) {
  {
    const FullDisk full;
    Start();
    Frames(300);
    EXPECT_EQ(world.scenes.Current(), "Cover");
    EXPECT_TRUE(world.contexts.First()->Get<SettingsStateModel>()->SetLanguage("ja"));
    Frames(300);
  }
  EXPECT_EQ(messages->alerts, 1);
  Frames(300);
  EXPECT_EQ(messages->toasts, 1);
  world.Clear();
  EXPECT_EQ(data.Open()->LoadState<SettingsStateData>()->language, "ja");
}

TEST_F(DataStart, APictureForWhichTheDiskHasNoRoomIsToldOnceAndStoredLater) {
  const auto file = data.paths.player / "Photo_1.png";
  const std::string picture(3 << 20, 'x');
  Start();
  Frames(300);
  {
    const FullDisk full(1 << 20);  // the game's records still fit
    world.machine.lateFiles->Write(file, picture);
    EXPECT_EQ(world.machine.lateFiles->Read(file), picture);
    Frames(300);
    EXPECT_EQ(messages->alerts, 1);
    EXPECT_FALSE(std::filesystem::exists(file));
  }
  Frames(300);
  EXPECT_EQ(messages->toasts, 1);
  EXPECT_EQ(engine::ReadFile(file), picture);
}

TEST_F(DataStart, WithoutTheFirstFormOfItsDatabaseTheGameSaysThatItCannotStart) {
  std::filesystem::remove_all(data.file.parent_path());
  std::filesystem::remove(data.seed);
  Start();
  Frames(8);
  EXPECT_EQ(quits, 1);
  EXPECT_NE(messages->text.find("txt_start_failed"), std::string::npos) << messages->text;
  EXPECT_TRUE(log->Has("is missing (DB/game.db)"));
}

TEST_F(DataStart, ASecondGameOnTheSameFilesDoesNotStart) {
  const auto first = data.Open();
  Start();
  Frames(8);
  EXPECT_EQ(quits, 1);
  EXPECT_NE(world.scenes.Current(), "Cover");
  EXPECT_NE(messages->text.find("txt_start_running"), std::string::npos) << messages->text;
  EXPECT_TRUE(log->Has("in use by another program"));
}

}  // namespace
}  // namespace framework
