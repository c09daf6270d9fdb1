#include "framework/data/SeedTools.h"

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
      records.push_back(Json::Parse(data));
      records.back().Set("id", id);
    }
    if (!records.empty()) answers.push_back(UploadRecords(server, table, std::move(records)));
  }
  return answers;
}

}  // namespace framework
