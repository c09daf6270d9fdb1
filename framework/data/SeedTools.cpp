#include "framework/data/SeedTools.h"

#include "engine/device/Log.h"

namespace framework {

std::string AdjustTableToServerTableName(std::string_view table) {
  if (table.ends_with("_config")) table.remove_suffix(std::string_view("_config").size());
  std::string name;
  for (std::size_t i = 0; i < table.size(); ++i) {
    const bool joins = table[i] == '_' && i + 1 < table.size() && std::islower(table[i + 1]);
    if (joins) ++i;
    name += joins || i == 0 ? static_cast<char>(std::toupper(table[i])) : table[i];
  }
  return name;
}

engine::Task<ServerReply> UploadRecords(ConnectionHandler& server, std::string_view table, std::vector<Json> records) {
  return server.SendRequest(RequestType::UploadConfig, {{"table", AdjustTableToServerTableName(table)}},
                            Json::MakeList(std::move(records)).Write());
}

Uploads UploadConfigs(GameDB& seed, ConnectionHandler& server) {
  Uploads answers;
  for (const std::string& table : seed.GetAllConfigTableNames()) {
    std::vector<Json> records;
    for (const auto& [id, data] : seed.LoadConfigRawData(table)) {
      auto record = engine::FromText<Json>(data);
      if (!record || !record->IsObject()) {
        engine::Warn("{} of {} is no record and stays here", id, table);
        continue;
      }
      record->Set("id", id);
      records.push_back(std::move(*record));
    }
    if (!records.empty()) answers.push_back(UploadRecords(server, table, std::move(records)));
  }
  return answers;
}

}  // namespace framework
