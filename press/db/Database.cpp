// The database that every player starts with, from db/game.json. Equal texts give equal files.
#include <sqlite3.h>

#include <set>

#include "engine/data/Sqlite.h"
#include "press/Subjects.h"

namespace fs = std::filesystem;
using engine::Json;
using engine::Sqlite;

namespace press {

namespace {

class Writer {
 public:
  Writer(const fs::path& source, const fs::path& target) : source_(source), database_(target, Sqlite::Access::Create) {}

  void Write(const Json& description) {
    engine::Transaction transaction(database_);
    database_.Change("CREATE TABLE db_version (db_version_version INTEGER)");
    database_.Change("INSERT INTO db_version VALUES (?)", {description["version"].AsInteger()});
    if (description["version"].AsInteger() < 1) Fail(description["version"], "expected a version from 1 on");

    CreateTable("state", ", state_sync INTEGER NOT NULL DEFAULT 0");
    for (const auto& [id, record] : Members(description, "state")) Insert("state", id, record);

    database_.Change("CREATE TABLE sync_info (sync_info_key TEXT PRIMARY KEY, sync_info_value TEXT)");
    for (const auto& [key, value] : Members(description, "sync_info"))
      database_.Change("INSERT INTO sync_info VALUES (?, ?)", {key, value.AsText()});

    for (const auto& [table, records] : Members(description, "tables")) WriteTable(table, records);
    transaction.Commit();
  }

 private:
  [[noreturn]] void Fail(const Json& at, const std::string& what) const { throw Fault(source_, at.Line(), what); }

  const std::vector<Json::Member>& Members(const Json& description, const char* part) const {
    if (!description[part].IsObject()) Fail(description, std::string("expected an object \"") + part + '"');
    return description[part].Members();
  }

  void CreateTable(const std::string& name, const std::string& more) {
    database_.Change("CREATE TABLE " + name + " (" + name + "_id TEXT PRIMARY KEY, " + name + "_data TEXT" + more +
                     ")");
  }

  void Insert(const std::string& table, const std::string& id, const Json& record) {
    if (!record.IsObject()) Fail(record, "expected a record {...}");
    if (id.empty() || !ids_.insert(table + '/' + id).second) Fail(record, "expected an id of its own in " + table);
    database_.Change("INSERT INTO " + table + " (" + table + "_id, " + table + "_data) VALUES (?, ?)",
                     {id, record.Write()});
  }

  void WriteTable(const std::string& table, const Json& records) {
    const bool isShared = table.ends_with("_state");
    const bool isPlain = table.find_first_not_of("abcdefghijklmnopqrstuvwxyz_") == table.npos;
    if (!isPlain || (!isShared && !table.ends_with("_config")))
      Fail(records, "expected a table named in small letters, ending in _config or _state");
    CreateTable(table, isShared ? ", " + table + "_sync INTEGER NOT NULL DEFAULT 0" : "");
    for (const Json& record : records.Items()) Insert(table, record["id"].AsText(), record);
  }

  const fs::path& source_;
  Sqlite database_;
  std::set<std::string> ids_;
};

}  // namespace

std::vector<Job> DatabaseJobs(const fs::path& content) {
  const fs::path source = content / "db/game.json";
  if (!fs::exists(source)) return {};
  const std::string place = "streaming/DB/game.db";
  return {{place, Digest().Add("database 1").Add(sqlite3_libversion()).AddFile(source), [=](const fs::path& folder) {
             fs::create_directories((folder / place).parent_path());
             Writer(source, folder / place).Write(ReadJson(source));
           }}};
}

}  // namespace press
