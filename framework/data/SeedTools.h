// For developers, who change the rows themselves in content/db: looks into a copy of the seed or of a player's
// database, raises its version, and brings all tables of configuration to a game server, which gives them to every
// game.
//
//   SeedTools(file).UploadConfigs(*server);
#pragma once

#include "engine/data/Sqlite.h"
#include "framework/data/GameDB.h"
#include "framework/sync/ServerRequests.h"

namespace framework {

// A row of the table "state" as it stands, whatever record it holds.
struct StateRawData {
  static constexpr std::string_view GetTableName() { return "state"; }
  StateRawData(std::string id) : ID(id), OriginalId(std::move(id)) {}
  std::string ID, RawData = "{}";
  SyncStatus Sync = SyncStatus::Updated;
  std::string OriginalId;  // by which it is found again when ID was changed
};

// What fails is logged and changes nothing.
class SeedTools {
 public:
  using Access = engine::Sqlite::Access;
  explicit SeedTools(const std::filesystem::path& file, Access access = Access::Change) : database_(file, access) {}

  void IncrementLocalDBVersion();  // games with an older one take over all tables but the player's state
  std::vector<StateRawData> LoadStateRawData();

  // False when nothing was changed.
  bool SaveStateRawData(std::string_view stateTable, const StateRawData& stateRawData);
  bool DeleteStateRawData(std::string_view stateTable, std::string_view stateId) {
    return DeleteConfig(stateTable, stateId);
  }
  bool DeleteAllStateRawDatas(std::string_view stateTable) { return DeleteAllConfigs(stateTable); }
  bool DeleteConfig(std::string_view configTable, std::string_view configId);
  bool DeleteAllConfigs(std::string_view configTable);

  std::vector<engine::Task<ServerReply>> UploadConfigs(ConnectionHandler& server);  // a request for each table
  static std::string AdjustTableToServerTableName(std::string_view table);          // reward_item_config: RewardItem

 private:
  bool TableExists(std::string_view table);
  int Change(const std::string& query, const engine::Sqlite::Values& values = {});
  void Query(const std::string& query, const engine::Sqlite::Values& values,
             const std::function<void(const engine::Sqlite::Row&)>& each);

  engine::Sqlite database_;
};

}  // namespace framework
