#include "engine/data/Sqlite.h"
#include "press/Subjects.h"
#include "tests/TemporaryFolder.h"

namespace press {
namespace {

namespace fs = std::filesystem;

class DatabaseTest : public testing::Test {
 protected:
  std::string Press(const std::string& description) {
    WriteFile(folder / "db/game.json", description);
    fs::remove_all(folder / "data");
    DatabaseJobs(folder).front().make(folder / "data");
    return ReadFile(folder / "data/streaming/DB/game.db");
  }

  TemporaryFolder temporary;
  const fs::path& folder = temporary.path;
};

TEST_F(DatabaseTest, EqualTextsGiveEqualFiles) {
  const std::string shipped = ReadFile("content/db/game.json");
  EXPECT_EQ(Press(shipped), Press(shipped));
  int states = 0;
  engine::Sqlite(folder / "data/streaming/DB/game.db", engine::Sqlite::Access::Read)
      .Query("SELECT state_id FROM state WHERE state_data = '{}' AND state_sync = 0", {},
             [&](const auto&) { ++states; });
  EXPECT_EQ(states, 19);
}

TEST_F(DatabaseTest, FaultsNameTheirLine) {
  const std::pair<const char*, const char*> cases[] = {
      {"\n\"state\": {\"a\": 5}, \"sync_info\": {}, \"tables\": {}", ":3: expected a record {...}"},
      {"\n\"state\": {}, \"sync_info\": {}, \"tables\": {\"x; DROP\": []}", ":3: expected a table named"},
      {"\"state\": {}, \"sync_info\": {}, \"tables\": {\"a_config\": [{\"id\": \"1\"},\n{\"id\": \"1\"}]}",
       ":3: expected an id of its own in a_config"},
      {"\"state\": {}", ":1: expected an object \"sync_info\""},
  };
  for (const auto& [text, what] : cases) {
    try {
      Press(std::string("{\"version\": 1,\n") + text + "}");
      ADD_FAILURE() << text;
    } catch (const Fault& fault) {
      EXPECT_NE(std::string(fault.what()).find(what), std::string::npos) << fault.what();
    }
  }
}

}  // namespace
}  // namespace press
