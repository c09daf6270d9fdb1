#include "game/fashionshow/preparation/Stand.h"

#include "engine/draw/SolidRenderer.h"
#include "engine/frame/World.h"

namespace game {

using engine::Material;

void DIYObjectLocation::ShowDesign(const std::string& designID) {
  const studio::DIYCustomizedDressData* design = designs_->GetDressData(designID);
  if (!design || !Hang(designID)) return;
  designs_->Dress(*m_go->Children().front(), *design);
  Unbind();
}

void DIYObjectLocation::ShowTemplate(const std::string& dressID) {
  const auto& garments = config_->GetSceneConfigData(studio::GetDIYSceneTypeByDressItem(dressID));
  const studio::DIYItemData* garment = garments.GetItemData(dressID);
  const auto* finished = garment ? garment->GetDressData(studio::DIYTargetItemType::Final) : nullptr;
  if (!finished || !Hang(finished->DressId)) return;
  Unbind();
  const auto pale = GetWorld().assets->Load<Material>("HangerMat");
  if (!pale) return;
  for (auto* cloth : m_go->FindAll<engine::SkinnedMeshRenderer>())
    cloth->SetMaterials({cloth->SharedMaterials().size(), pale});
}

void DIYObjectLocation::Clear() {
  while (!m_go->Children().empty()) m_go->Children().front()->Destroy();
}

bool DIYObjectLocation::Hang(const std::string& itemID) {
  Clear();
  const studio::PavoDressItemHolder* item = assets_->ConfigHolder().GetItemHolder(itemID);
  return item && !studio::LoadItemModels(*item, *m_go).empty();
}

// Without bones of its own cloth would look for some in the whole scene, and hang on any figure there.
void DIYObjectLocation::Unbind() const {
  for (auto* cloth : m_go->FindAll<engine::SkinnedMeshRenderer>()) cloth->SetBones({});
}

}  // namespace game
