#include "studio/core/Table.h"

#include "engine/assets/RecordAsset.h"
#include "engine/device/Log.h"
#include "engine/frame/World.h"

namespace studio {

void ReadTable(framework::GameApplication& kernel, std::string_view name, void* rows, const engine::Type& type) {
  const std::string file = fmt::format("streaming/GLD/{}.json", name);
  auto json = engine::ReadJsonAsset(*kernel.GetWorld().assets, file);
  if (json && json->IsObject()) json = Json((*json)["m_list"]);  // some say more than their rows
  if (!json || !json->IsList()) return engine::Error("There is no table in {}", file);
  engine::Reading reading;
  reading.unknownKeys = true;
  type.read(rows, *json, reading);
  engine::WarnOf(file, reading);
}

}  // namespace studio
