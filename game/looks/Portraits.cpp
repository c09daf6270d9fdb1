#include "game/looks/Portraits.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Shade.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "studio/design/Wearing.h"

namespace game {

std::shared_ptr<engine::Sprite> ChallengCharacterImageGraber::Grab(const CharacterModelsData& who,
                                                                   std::string_view expression) {
  constexpr std::size_t enough = 40;
  const std::string key =
      fmt::format("{} {} {}", engine::ToText(who.m_roleDB), engine::ToText(who.m_dressID), expression);
  if (const auto known = taken_.find(key); known != taken_.end()) return known->second;
  if (taken_.size() == enough) taken_.clear();
  return taken_[key] = Film(who, expression);
}

std::shared_ptr<engine::Sprite> ChallengCharacterImageGraber::GrabHeroine(std::string_view expression) {
  PavoRoleEntity* heroine = looks_->GetMainRole(GameRoleID::Pavo);
  if (!heroine) return nullptr;
  return Grab({.m_roleDB = globalData_->roleInfos(GameRoleID::Pavo), .m_dressID = heroine->Dress().GetAllDressIds()},
              expression);
}

std::shared_ptr<engine::Sprite> ChallengCharacterImageGraber::Film(const CharacterModelsData& who,
                                                                   std::string_view expression) {
  constexpr int layer = 27;  // that nothing else is on
  constexpr int pixels = 192;
  constexpr float shoulders = 1.2f;  // metres; nothing below is in the picture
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
  role->Body().SetShape(expression, 1);
  role->Object().SetLayerOfAll(layer);
  if (auto* shade = role->Object().Get<engine::Shade>()) shade->Settle(shoulders);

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
