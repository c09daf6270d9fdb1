// The colours that hair can have. A colour is a material with a hue and six numbers, see engine/draw/Hue.h.
#pragma once

#include "engine/draw/Material.h"
#include "studio/core/Table.h"

namespace game {

struct HairColorConfigData {
  static constexpr std::string_view file = "GLD_HairColor";
  int m_index = 0;  // as looks are saved
  std::string m_path;
  engine::Color m_color;  // of its chip
  FIELDS(HairColorConfigData, m_index, m_path, m_color)
};

class HairColorConfig : public studio::Table<HairColorConfigData> {
 public:
  const HairColorConfigData* GetHairColorConfigDataById(int index) const {
    return Find(&HairColorConfigData::m_index, index);
  }
  // Dyes whatever wears that material, such as the icons of hair in a list. An unknown colour changes nothing.
  void SetMaterialParamsByIndex(int index, engine::Material& material, engine::Assets& assets) const;
};

}  // namespace game
