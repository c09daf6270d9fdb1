// For developers, who change the rows themselves in content/db: looks into a copy of the seed or of a player's
// database, raises its version, and brings all tables of configuration to a game server, which gives them to every
// game.
//
//   SeedTools(file).UploadConfigs(*server);
#pragma once

#ifdef SPOOL_DEVELOPMENT

#include "engine/data/Sqlite.h"
#include "framework/data/GameDB.h"
#include "framework/sync/ServerRequests.h"

namespace framework {

// A row of the table "state" as it stands, whatever record it holds.
struct StateRawData {
  StateRawData(std::string id) : ID(id), OriginalId(std::move(id)) {}
  std::string ID, RawData = "{}";
  SyncStatus Sync = SyncStatus::Updated;
  std::string OriginalId;  // by which it is found again when ID was changed
};

class SeedTools {
 public:
  explicit SeedTools(const std::filesystem::path& file) : database_(file) {}

  int IncrementLocalDBVersion();  // the new one: games with an older one take over all tables but the player's state
  std::vector<StateRawData> LoadStateRawData();
  void SaveStateRawData(const StateRawData& row);

  // False when there was nothing to delete.
  bool DeleteStateRawData(std::string_view stateId) { return DeleteConfig("state", stateId); }
  bool DeleteAllStateRawDatas() { return DeleteAllConfigs("state"); }
  bool DeleteConfig(std::string_view table, std::string_view id);
  bool DeleteAllConfigs(std::string_view table);

  std::vector<engine::Task<ServerReply>> UploadConfigs(ConnectionHandler& server);  // a request for each table
  static std::string AdjustTableToServerTableName(std::string_view table);          // reward_item_config: RewardItem

 private:
  engine::Sqlite database_;
};

}  // namespace framework

#endif
