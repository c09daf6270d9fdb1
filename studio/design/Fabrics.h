// Cloth and colours that garments are made of. A design names its cloth by the number in the table, and its colour,
// too.
#pragma once

#include "engine/draw/Material.h"
#include "studio/core/Localization.h"
#include "studio/core/Table.h"

namespace engine {
class SolidRenderer;
}

namespace studio {

struct GLD_DiyColorItem {
  static constexpr std::string_view file = "GLD_DiyColor";
  int m_colorID = 0;
  float m_r = 1, m_g = 1, m_b = 1, m_a = 1;
  FIELDS(GLD_DiyColorItem, m_colorID, m_r, m_g, m_b, m_a)

  engine::Color GetColor() const { return {m_r, m_g, m_b, m_a}; }
};
using GLD_DiyColorConfig = Table<GLD_DiyColorItem>;

struct DIYFrabicData {
  static constexpr std::string_view file = "GLD_Frabic";
  int m_index = 0;
  std::string m_iconPath, m_materialPath;
  FIELDS(DIYFrabicData, m_index, m_iconPath, m_materialPath)
};

class DIYFrabicConfig : public Table<DIYFrabicData> {
 public:
  static constexpr int cotton = 4, jeans = 0;

  const DIYFrabicData* GetFrabicDataByIndex(int index) const { return Find(&DIYFrabicData::m_index, index); }
  static std::string GetFrabicByIndex(int index);  // "Silk"; its row in the list of items goes by that name
  std::string GetFrabicNameGameLocalizationByIndex(int index) const;
  engine::Color SetUIMaterialColor(int colorID) const;  // white for one that the table lacks

  // Only the cloth changes: what was printed and painted on it stays. An unknown number leaves it as it is.
  void SetMaterialParamsByIndex(int index, engine::Material& material) const;
  void SetMaterialColor(int colorID, engine::Material& material) const;
  void SetMaterialsData(const SceneObject& garment, int index, int colorID) const;  // all meshes of it

 private:
  Inject<framework::GameApplication> kernel_;
  Inject<GLD_DiyColorConfig> colors_;
  Inject<PavoLocalization> texts_;
};

}  // namespace studio
