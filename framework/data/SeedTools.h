// For developers: brings tables of configuration to a game server, which gives them to every game.
//
//   GameDB seed(paths, clock);
//   seed.InitLocalDB();
//   UploadConfigs(seed, *server);
#pragma once

#include "framework/data/GameDB.h"
#include "framework/sync/ServerRequests.h"

namespace framework {

using Uploads = std::vector<engine::Task<ServerReply>>;

Uploads UploadConfigs(GameDB& seed, ConnectionHandler& server);  // all of them, a request for each table

engine::Task<ServerReply> UploadRecords(ConnectionHandler& server, std::string_view table, std::vector<Json> records);
std::string AdjustTableToServerTableName(std::string_view table);  // reward_item_config: RewardItem

// Only this one, in the form in which its kind travels.
template <IConfigData T>
engine::Task<ServerReply> UploadConfig(ConnectionHandler& server, const T& record) {
  Json sent = PreSend(engine::ToJson(record), IsBlob<T>());
  sent.Set("id", record.GetId());
  return UploadRecords(server, T::GetTableName(), {std::move(sent)});
}

}  // namespace framework
