#include "game/looks/Portraits.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Shade.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "studio/design/Wearing.h"

namespace game {

std::shared_ptr<engine::Sprite> ChallengCharacterImageGraber::Grab(const CharacterModelsData& who, int pixels) {
  constexpr int layer = 27;  // that nothing else is on
  constexpr glm::vec3 outOfSight{0, -100, 0};
  PavoRoleEntity* role =
      roles_->CreateTempRole(GameGlobalData::GetRoleConfigID(GameRoleID::Companion), "ChallengRole", nullptr, false);
  if (!role) return nullptr;
  role->GetTransform().SetPosition(outOfSight);
  role->Dress().AddDressItem(who.m_dressID);
  looks_->SetRoleData(*role, who.m_roleDB);
  role->Animation().SetAnimatorController("ModelDressAnimator");
  role->Animation().animator().Play("standby_01");
  role->Animation().animator().Evaluate(0);
  role->Object().SetLayerOfAll(layer);
  if (auto* shade = role->Object().Get<engine::Shade>()) shade->Settle();

  const auto film = std::make_shared<engine::RenderTexture>(pixels, pixels);
  SceneObject& eye = role->Object().AddChild("Photographer");
  eye.SetActive(false);  // it films only when told
  engine::Camera& camera = eye.Add<engine::Camera>();
  camera.layers = engine::LayerMask::Only(layer);
  camera.orthographic = true;
  camera.size = .21f;
  camera.background = {0, 0, 0, 0};
  camera.edges = engine::Edges::Fine;
  camera.target = film;
  const SceneObject* head = role->GetBone(studio::PavoRoleBoneID::Head);
  eye.transform.SetPosition((head ? head->transform : role->GetTransform()).Position() + glm::vec3(0, .04f, 5));
  eye.transform.SetEuler({0, 180, 0});
  camera.Render();
  role->Object().Destroy();
  return std::make_shared<engine::Sprite>(
      std::make_shared<engine::Texture>(studio::FromFilm(std::move(film->Pixels()))));
}

}  // namespace game
