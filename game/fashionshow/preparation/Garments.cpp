#include "game/fashionshow/preparation/Garments.h"

#include "engine/frame/World.h"
#include "game/fashionshow/shows/ShowList.h"

namespace game {

using studio::DIYSceneType;
using studio::PavoSceneID;

const GarmentKind& KindOf(DIYSceneType type) {
  static constexpr GarmentKind kinds[] = {
      {DIYSceneType::Top, PavoSceneID::DIY_Top, "txt_kind_top", "art/icons/top"},
      {DIYSceneType::Bottom, PavoSceneID::DIY_Bottom, "txt_kind_bottom", "art/icons/bottom"},
      {DIYSceneType::Dress, PavoSceneID::DIY_Dress, "txt_kind_dress", "art/icons/dress"},
      {DIYSceneType::Skirt, PavoSceneID::DIY_Skirt, "txt_kind_skirt", "art/icons/skirt"},
      {DIYSceneType::Jacket, PavoSceneID::DIY_Jacket, "txt_kind_jacket", "art/icons/jacket"},
  };
  const auto* kind = std::ranges::find(kinds, type, &GarmentKind::type);
  return kind == std::end(kinds) ? kinds[0] : *kind;
}

const GarmentKind& KindOf(std::string_view dressID) {
  return KindOf(studio::GetDIYSceneTypeByDressItem(dressID));
}

static void Open(World& world, const GarmentKind& kind, const std::string& dressID, DesignFor purpose) {
  engine::Context& game = *world.contexts.Find("game");
  const auto handover = game.Get<studio::PavoGlobalData>();
  const FashionShow show = game.Get<FashionShowDataManager>()->GetCurFashionShowData();
  handover->m_isFashionShowEnter = purpose == DesignFor::Show;
  handover->m_diySceneType = kind.type;
  handover->m_pavoSceneID = kind.designer;
  handover->m_curDesignFashionID = dressID;
  handover->m_fashionShowNo = show ? show->m_fashionShowNumber : 0;
  game.Get<studio::PavoMainController>()->EnterScene(kind.designer);
}

void OpenDesigner(World& world, const std::string& dressID, DesignFor purpose) {
  Open(world, KindOf(dressID), dressID, purpose);
}

void OpenDesigner(World& world, DIYSceneType kind) {
  Open(world, KindOf(kind), "", DesignFor::Street);
}

}  // namespace game
