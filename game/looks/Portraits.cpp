#include "game/looks/Portraits.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Shade.h"
#include "engine/draw/SolidRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "studio/design/Wearing.h"

namespace game {
namespace {

constexpr int portraitLayer = 27;   // that nothing else is on
constexpr float shoulders = 1.33f;  // metres; nothing below is in the picture

}  // namespace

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

PavoRoleEntity* ChallengCharacterImageGraber::Sitter(const std::vector<std::string>& wears) {
  constexpr glm::vec3 outOfSight{0, -100, 0};
  if (sitter_ && wears_ == wears) return sitter_.Get();
  if (sitter_) sitter_->Object().Destroy();
  sitter_ =
      roles_->CreateTempRole(GameGlobalData::GetRoleConfigID(GameRoleID::Companion), "ChallengRole", nullptr, false);
  if (!sitter_) return nullptr;
  wears_ = wears;
  sitter_->GetTransform().SetPosition(outOfSight);
  sitter_->Dress().AddDressItem(wears);
  sitter_->Animation().SetAnimatorController("ModelDressAnimator");
  sitter_->Object().SetLayerOfAll(portraitLayer);
  for (auto* part : sitter_->Object().FindAll<engine::SolidRenderer>())
    if (part->mesh && part->mesh->LocalBounds().high.y < shoulders) part->SetEnabled(false);
  return sitter_.Get();
}

std::shared_ptr<engine::Sprite> ChallengCharacterImageGraber::Film(const CharacterModelsData& who,
                                                                   std::string_view expression) {
  constexpr int pixels = 192;
  PavoRoleEntity* role = Sitter(who.m_dressID);
  if (!role) return nullptr;
  role->Object().SetActive(true);
  looks_->SetRoleData(*role, who.m_roleDB);
  role->Animation().animator().Play("standby_01");
  role->Animation().animator().Evaluate(0);
  role->Body().SetShape(expression, 1);
  if (auto* shade = role->Object().Get<engine::Shade>()) shade->Settle(shoulders);

  SceneObject& eye = role->Object().AddChild("Photographer");
  eye.SetActive(false);  // it films only when told
  engine::Camera& camera = eye.Add<engine::Camera>();
  camera.layers = engine::LayerMask::Only(portraitLayer);
  camera.orthographic = true;
  camera.size = .21f;
  const SceneObject* head = role->GetBone(studio::PavoRoleBoneID::Head);
  eye.transform.SetPosition((head ? head->transform : role->GetTransform()).Position() + glm::vec3(0, .04f, 5));
  eye.transform.SetEuler({0, 180, 0});
  auto picture = std::make_shared<engine::Texture>(studio::TakePhoto(camera, pixels));
  eye.Destroy();
  role->Body().SetShape(expression, 0);
  role->Object().SetActive(false);
  return std::make_shared<engine::Sprite>(std::move(picture));
}

}  // namespace game
