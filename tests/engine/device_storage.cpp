#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/device/LateFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "tests/TemporaryFolder.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

class StorageTest : public testing::Test {
 protected:
  TemporaryFolder temporary;
  const fs::path& folder = temporary.path;
  DateTime now = DateTime::Of(2026, 1, 1, 9);
};

TEST_F(StorageTest, PreferencesOutliveTheRunWithTheirKinds) {
  const fs::path file = folder / "new" / "preferences.json";
  {
    FilePreferences preferences(file, now);
    preferences.SetText("Language", "Čeština \"1\"\n");
    preferences.SetInteger("TimesLaunched", -2147483647 - 1);
    preferences.SetFloat("Volume", 0.1f);
    preferences.SetFloat("Whole", 2);
    preferences.SetInteger("Gone", 1);
    preferences.Delete("Gone");
    preferences.Save();
    preferences.SetInteger("After the last save", 1);
  }
  FilePreferences preferences(file, now);
  EXPECT_EQ(preferences.Text("Language", ""), "Čeština \"1\"\n");
  EXPECT_EQ(preferences.Integer("TimesLaunched", 0), -2147483647 - 1);
  EXPECT_EQ(preferences.Float("Volume", 0), 0.1f);
  EXPECT_EQ(preferences.Float("Whole", 0), 2.0f);
  EXPECT_FALSE(preferences.Has("Gone"));
  EXPECT_TRUE(preferences.Has("After the last save")) << "the run ended in good order";
  EXPECT_EQ(preferences.Integer("Language", 7), 7) << "a text is no number";
}

TEST_F(StorageTest, APictureThatCanNeverBeStoredKeepsNoOtherWaiting) {
  fs::create_directories(folder / "a.png/somebody's");
  LateFiles pictures;
  pictures.Write(folder / "a.png", "never");
  pictures.Write(folder / "b.png", "at once");
  EXPECT_EQ(pictures.Read(folder / "a.png"), "never");
  EXPECT_EQ(ReadFile(folder / "b.png"), "at once");
}

TEST_F(StorageTest, DamagedPreferencesAreKeptAndComeBackFromTheCopyOfTheLastStart) {
  const fs::path file = folder / "preferences.json";
  int launched = 3;  // what serves when there is no copy yet
  for (const char* damage : {"", "{\"TimesLaunched\": 12", "[1, 2]", "\x01\x02"}) {
    std::ofstream(file) << damage;
    FilePreferences preferences(file, now);
    EXPECT_EQ(preferences.Integer("TimesLaunched", 3), launched) << damage;
    EXPECT_EQ(ReadFile(folder / "preferences-damaged-2026-01-01T09-00-00.json"), damage);
    preferences.SetInteger("TimesLaunched", ++launched);
    preferences.Save();
    EXPECT_EQ(FilePreferences(file, now).Integer("TimesLaunched", 0), launched);
  }
}

TEST_F(StorageTest, WhatKilledRunsLeftUnfinishedGoesAndNothingElse) {
  const pid_t ended = fork();
  if (ended == 0) _exit(0);
  waitpid(ended, nullptr, 0);
  const std::string left = "DB/game.db." + std::to_string(ended) + "-7.part";
  const std::string another = "DB/game.db." + std::to_string(getppid()) + "-7.part";  // that still runs
  fs::create_directory(folder / "DB");
  for (const std::string& name : {left, another, std::string("film.part")}) std::ofstream(folder / name) << "half";
  RemoveUnfinished(folder);
  EXPECT_FALSE(fs::exists(folder / left));
  EXPECT_TRUE(fs::exists(folder / another) && fs::exists(folder / "film.part"));
  RemoveUnfinished(folder / "nowhere");
}

TEST_F(StorageTest, AFolderThatCannotBeWrittenIsToldAndNothingIsLost) {
  std::ofstream(folder / "taken") << "a file where the folder should be";
  FilePreferences preferences(folder / "taken" / "preferences.json", now);
  preferences.SetInteger("Coins", 5);
  EXPECT_THROW(preferences.Save(), Preferences::CannotStore);
  EXPECT_FALSE(preferences.IsStored());
  EXPECT_EQ(preferences.Integer("Coins", 0), 5);
  fs::remove(folder / "taken");
  preferences.Save();  // the change is still waiting
  EXPECT_EQ(FilePreferences(folder / "taken" / "preferences.json", now).Integer("Coins", 0), 5);
}

TEST_F(StorageTest, AKillDuringAWriteLeavesTheOldOrTheNewFile) {
  const fs::path file = folder / "save";
  const auto content = [](char letter) { return std::string(3 << 20, letter); };
  WriteFile(file, content('a'));
  for (int round = 0; round < 12; ++round) {
    const pid_t writer = fork();
    if (writer == 0) {
      for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1)) {
        WriteFile(file, content(letter));
      }
    }
    usleep(3000 + round * 1700);
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    const auto left = ReadFile(file);
    ASSERT_TRUE(left && !left->empty());
    ASSERT_TRUE(*left == content(left->front()));
  }
}

TEST(Paths, NamesFromOutsideStayInTheirFolder) {
  const struct {
    std::string_view name;
    const char* result;  // null when refused
  } cases[] = {{"diy/1.png", "/player/diy/1.png"},
               {"diy/../1.png", "/player/1.png"},
               {"..hidden", "/player/..hidden"},
               {"../other/1.png", nullptr},
               {"diy/../../1.png", nullptr},
               {"/etc/passwd", nullptr},
               {"..", nullptr},
               {".", nullptr},
               {"", nullptr},
               {std::string_view("a\0b", 3), nullptr}};
  for (const auto& [name, result] : cases) {
    const auto path = Below("/player", name);
    ASSERT_EQ(path.has_value(), result != nullptr) << name;
    if (path) EXPECT_EQ(path->string(), result);
  }
}

TEST(Paths, ASaveFolderOfItsOwnKeepsAllThePlayerWrites) {
  const Paths paths = FindPaths("/tmp/run", "");
  for (const fs::path& path : {paths.player, paths.cache, paths.pictures}) {
    EXPECT_TRUE(path.string().starts_with("/tmp/run")) << path;
  }
}

}  // namespace
}  // namespace engine
