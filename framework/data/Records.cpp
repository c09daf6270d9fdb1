#include "framework/data/Records.h"

#include "engine/data/Base64.h"
#include "engine/device/Log.h"

namespace framework {

using engine::Json;

Json PreSend(Json record, bool isBlob) {
  return isBlob ? Json::MakeObject({{"data", engine::EncodeBase64(record.Write())}}) : record;
}

Json PostReceive(const Json& received) {
  const Json& data = received["data"];
  if (received.Members().size() > 3 || !data.IsText()) return received;
  const auto text = engine::DecodeBase64(data.AsText());
  const auto record = text ? engine::FromText<Json>(*text) : std::nullopt;
  if (record && record->IsObject()) return *record;
  engine::Warn("The \"data\" of the record {} holds none", received["id"].AsText());
  return received;
}

}  // namespace framework
