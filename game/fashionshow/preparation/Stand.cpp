#include "game/fashionshow/preparation/Stand.h"

#include "engine/draw/SolidRenderer.h"
#include "engine/frame/World.h"
#include "game/diy/Cutscenes.h"
#include "studio/people/PoseCycle.h"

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

void DIYObjectLocation::ShowModel(const CharacterModelsData& model, const std::string& designID) {
  Clear();
  if (!GenerateModel(model, designID, *m_go)) return ShowDesign(designID);
  form->SetActive(false);
  podium->SetActive(true);
}

PavoRoleEntity* DIYObjectLocation::GenerateModel(const CharacterModelsData& model, const std::string& designID,
                                                 SceneObject& place) {
  PavoRoleEntity* role =
      roles_->CreateTempRole(GameGlobalData::GetRoleConfigID(GameRoleID::Companion), "Model", &place, false);
  if (!role) return nullptr;
  role->Animation().SetAnimatorController("ModelDressAnimator");
  role->Animation().SetAnimationData(
      std::make_shared<studio::PoseCycle>(*random_, studio::PoseCycle::Names{"standby_01", "standby_02"},
                                          studio::PoseCycle::Names{"model_du_pose01", "model_du_pose02"}));
  role->Animation().Play("standby_01");
  role->Dress().AddDressItem(model.m_dressID);
  looks_->SetRoleData(*role, model.m_roleDB);
  designs_->AddDressToRole(designID, *role);
  return role;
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
  if (_alignAreaSize != glm::vec3(0)) FillArea();
}

void DIYObjectLocation::FillArea() const {
  m_go->transform.SetLocalScale(glm::vec3(1));
  m_go->transform.SetLocalPosition(glm::vec3(0));
  const engine::Bounds garment = DIYCameraControl::GetTargetBounds(m_go->FindAll<engine::SolidRenderer>());
  const glm::vec3 room = _alignAreaSize / garment.Size();
  const float scale = std::min({room.x, room.y, room.z});
  m_go->transform.SetLocalPosition(-scale * GetTransform().ToLocal(garment.Center()));
  m_go->transform.SetLocalScale(glm::vec3(scale));
}

}  // namespace game
