#include "game/fashionshow/preparation/Garments.h"

namespace game {

using studio::DIYSceneType;
using studio::PavoSceneID;

const GarmentKind& KindOf(std::string_view dressID) {
  static constexpr GarmentKind kinds[] = {
      {DIYSceneType::Top, PavoSceneID::DIY_Top, "txt_kind_top", "art/icons/top"},
      {DIYSceneType::Bottom, PavoSceneID::DIY_Bottom, "txt_kind_bottom", "art/icons/bottom"},
      {DIYSceneType::Dress, PavoSceneID::DIY_Dress, "txt_kind_dress", "art/icons/dress"},
      {DIYSceneType::Skirt, PavoSceneID::DIY_Skirt, "txt_kind_skirt", "art/icons/skirt"},
      {DIYSceneType::Jacket, PavoSceneID::DIY_Jacket, "txt_kind_jacket", "art/icons/jacket"},
  };
  const auto* kind = std::ranges::find(kinds, studio::GetDIYSceneTypeByDressItem(dressID), &GarmentKind::type);
  return kind == std::end(kinds) ? kinds[0] : *kind;
}

}  // namespace game
