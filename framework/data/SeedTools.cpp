#include "framework/data/SeedTools.h"

#include "engine/device/Log.h"

namespace framework {

using engine::Sqlite;

int SeedTools::Change(const std::string& query, const Sqlite::Values& values) {
  try {
    return database_.Change(query, values);
  } catch (const Sqlite::Fault& fault) {
    engine::LogException(fault);
    return 0;
  }
}

void SeedTools::Query(const std::string& query, const Sqlite::Values& values,
                      const std::function<void(const Sqlite::Row&)>& each) {
  try {
    database_.Query(query, values, each);
  } catch (const Sqlite::Fault& fault) {
    engine::LogException(fault);
  }
}

bool SeedTools::TableExists(std::string_view table) {
  bool exists = false;
  Query("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?", {table}, [&](const auto&) { exists = true; });
  return exists;
}

void SeedTools::IncrementLocalDBVersion() {
  if (Change("UPDATE db_version SET db_version_version = db_version_version + 1") == 0)
    engine::Error("GameDB IncrementLocalDBVersion - no db, assuming version 0.");
}

std::vector<StateRawData> SeedTools::LoadStateRawData() {
  std::vector<StateRawData> rows;
  Query("SELECT state_id, state_data, state_sync FROM state", {}, [&](const Sqlite::Row& row) {
    StateRawData& added = rows.emplace_back(row.Text(0));
    added.RawData = row.Text(1);
    added.Sync = static_cast<SyncStatus>(row.Integer(2));
  });
  return rows;
}

bool SeedTools::SaveStateRawData(std::string_view stateTable, const StateRawData& row) {
  if (!TableExists(stateTable)) {
    engine::Warn("GameDB - Skipping save of non existing state table: {}", stateTable);
    return false;
  }
  const auto column = [&](const char* ending) { return Sqlite::Quoted(std::string(stateTable) + ending); };
  const std::string table = Sqlite::Quoted(stateTable), id = column("_id"), data = column("_data"),
                    sync = column("_sync");
  const auto status = static_cast<std::int64_t>(row.Sync);
  if (Change(fmt::format("UPDATE {} SET {} = ?, {} = ?, {} = ? WHERE {} = ?", table, id, data, sync, id),
             {row.ID, row.RawData, status, row.OriginalId}) > 0)
    return true;
  engine::Log("GameDB Update failed (new id), inserting new row");
  return Change(fmt::format("INSERT INTO {} ({}, {}, {}) VALUES (?, ?, ?)", table, id, data, sync),
                {row.ID, row.RawData, status}) > 0;
}

bool SeedTools::DeleteConfig(std::string_view table, std::string_view id) {
  if (!TableExists(table)) {
    engine::Warn("GameDB - Skipping delete from non existing config table: {}", table);
    return false;
  }
  const std::string column = Sqlite::Quoted(std::string(table) + "_id");
  if (Change("DELETE FROM " + Sqlite::Quoted(table) + " WHERE " + column + " = ?", {id}) > 0) return true;
  engine::Log("GameDB Delete failed ({}), config already deleted or did not exist", id);
  return false;
}

bool SeedTools::DeleteAllConfigs(std::string_view table) {
  if (!TableExists(table)) {
    engine::Warn("GameDB - Skipping delete from non existing config table: {}", table);
    return false;
  }
  if (Change("DELETE FROM " + Sqlite::Quoted(table)) > 0) return true;
  engine::Log("GameDB Delete failed, table already empty");
  return false;
}

std::string SeedTools::AdjustTableToServerTableName(std::string_view table) {
  if (table.ends_with("_config")) table.remove_suffix(std::string_view("_config").size());
  std::string name;
  for (std::size_t i = 0; i < table.size(); ++i) {
    const bool joins = table[i] == '_' && i + 1 < table.size() && std::islower(table[i + 1]);
    if (joins) ++i;
    name += joins || i == 0 ? static_cast<char>(std::toupper(table[i])) : table[i];
  }
  return name;
}

std::vector<engine::Task<ServerReply>> SeedTools::UploadConfigs(ConnectionHandler& server) {
  std::vector<std::string> tables;
  Query("SELECT tbl_name FROM sqlite_master WHERE type = 'table' AND tbl_name LIKE '%\\_config' ESCAPE '\\'", {},
        [&](const Sqlite::Row& row) { tables.push_back(row.Text(0)); });
  std::vector<engine::Task<ServerReply>> answers;
  for (const std::string& table : tables) {
    Json records = Json::MakeList();
    const auto column = [&](const char* ending) { return Sqlite::Quoted(table + ending); };
    Query("SELECT " + column("_id") + ", " + column("_data") + " FROM " + Sqlite::Quoted(table), {},
          [&](const Sqlite::Row& row) {
            Json record = Json::Parse(row.Text(1));
            record.Set("id", row.Text(0));
            records.Add(std::move(record));
          });
    if (!records.Items().empty())
      answers.push_back(server.SendRequest(RequestType::UploadConfig, {{"table", AdjustTableToServerTableName(table)}},
                                           records.Write()));
  }
  return answers;
}

}  // namespace framework
