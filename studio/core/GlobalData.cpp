#include "studio/core/GlobalData.h"

#include "engine/frame/Routine.h"

namespace studio {

const Json& PavoGlobalRecordModel::JsData() {
  if (m_JsData) return *m_JsData;
  m_JsData = Json::MakeObject();
  try {
    if (!_data.SaveStr.empty()) m_JsData = Json::Parse(_data.SaveStr);
  } catch (const Json::Fault& fault) {
    engine::Error("{}: the free store cannot be read: {}", ClassName(), fault.what());
  }
  return *m_JsData;
}

std::string PavoGlobalRecordModel::GetString(std::string_view key) {
  const Json& value = JsData()[key];
  return value.IsText() || value.IsNull() ? value.AsText() : value.Write();
}

void PavoGlobalRecordModel::StateSave() {
  Store(_data.SaveStr, JsData().Write());
}

Routine RecodeGameDuration(std::shared_ptr<PavoGlobalRecordModel> record) {
  for (;;) {
    co_await engine::Seconds{60};
    record->SetGameDuration(record->GameDuration() + 1);
  }
}

}  // namespace studio
