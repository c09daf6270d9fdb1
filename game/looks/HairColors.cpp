#include "game/looks/HairColors.h"

namespace game {

void HairColorConfig::SetMaterialParamsByIndex(int index, engine::Material& material, engine::Assets& assets) const {
  const HairColorConfigData* row = GetHairColorConfigDataById(index);
  const auto dye = row ? assets.Load<engine::Material>(row->m_path) : nullptr;
  if (!dye) return;
  material.SetColor("_Hue", dye->GetColor("_Hue"));
  for (const char* number : {"_SaturMin", "_SaturRatio", "_SaturAdd", "_LightMax", "_LightRatio", "_LightAdd"})
    material.SetFloat(number, dye->GetFloat(number));
}

}  // namespace game
