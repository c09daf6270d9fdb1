#include "framework/data/SeedTools.h"

#ifdef SPOOL_DEVELOPMENT

namespace framework {

using engine::Sqlite;

int SeedTools::IncrementLocalDBVersion() {
  database_.Change("UPDATE db_version SET db_version_version = db_version_version + 1");
  int version = 0;
  database_.Query("SELECT db_version_version FROM db_version", {},
                  [&](const Sqlite::Row& row) { version = static_cast<int>(row.Integer(0)); });
  return version;
}

std::vector<StateRawData> SeedTools::LoadStateRawData() {
  std::vector<StateRawData> rows;
  database_.Query("SELECT state_id, state_data, state_sync FROM state", {}, [&](const Sqlite::Row& row) {
    StateRawData& added = rows.emplace_back(row.Text(0));
    added.RawData = row.Text(1);
    added.Sync = static_cast<SyncStatus>(row.Integer(2));
  });
  return rows;
}

void SeedTools::SaveStateRawData(const StateRawData& row) {
  const auto sync = static_cast<std::int64_t>(row.Sync);
  if (database_.Change("UPDATE state SET state_id = ?, state_data = ?, state_sync = ? WHERE state_id = ?",
                       {row.ID, row.RawData, sync, row.OriginalId}) == 0)
    database_.Change("INSERT INTO state (state_id, state_data, state_sync) VALUES (?, ?, ?)",
                     {row.ID, row.RawData, sync});
}

bool SeedTools::DeleteConfig(std::string_view table, std::string_view id) {
  const std::string column = Sqlite::Quoted(std::string(table) + "_id");
  return database_.Change("DELETE FROM " + Sqlite::Quoted(table) + " WHERE " + column + " = ?", {id}) > 0;
}

bool SeedTools::DeleteAllConfigs(std::string_view table) {
  return database_.Change("DELETE FROM " + Sqlite::Quoted(table)) > 0;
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
  database_.Query("SELECT tbl_name FROM sqlite_master WHERE type = 'table' AND tbl_name LIKE '%\\_config' ESCAPE '\\'",
                  {}, [&](const Sqlite::Row& row) { tables.push_back(row.Text(0)); });
  std::vector<engine::Task<ServerReply>> answers;
  for (const std::string& table : tables) {
    Json records = Json::MakeList();
    const auto column = [&](const char* ending) { return Sqlite::Quoted(table + ending); };
    database_.Query("SELECT " + column("_id") + ", " + column("_data") + " FROM " + Sqlite::Quoted(table), {},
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

#endif
