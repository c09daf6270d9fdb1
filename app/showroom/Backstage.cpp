#include "app/showroom/Backstage.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Shade.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"

namespace app {

using namespace engine;

namespace {
constexpr int layer = 30;
}

studio::PavoRoleEntity& AddBackstage(World& world, const game::TownLook& look, const std::string& animator) {
  if (Camera* camera = Camera::Main(world)) camera->layers = camera->layers.Without(layer);
  auto* figure = world.contexts.Find("game")->Get<game::ShapingRoleData>()->CreateTempRole(look, "Backstage", nullptr);
  if (!figure) throw std::runtime_error("there is nobody to be photographed");
  figure->Object().SetLayerOfAll(layer);
  figure->Body().Mover().SetController(world.assets->Load<AnimatorController>(animator));
  return *figure;
}

void Photograph(studio::PavoRoleEntity& figure, const std::shared_ptr<RenderTexture>& into, const Rect& part,
                const Shot& shot) {
  SceneObject& eye = figure.GetWorld().AddObject("Photographer");
  eye.SetActive(false);
  Camera& camera = eye.Add<Camera>();
  camera.layers = LayerMask::Only(layer);
  camera.orthographic = true;
  camera.size = shot.height / 2;
  camera.background = {0, 0, 0, 0};
  camera.edges = Edges::Fine;
  camera.target = into;
  camera.viewport = part;
  const SceneObject* bone = *shot.bone ? figure.Object().FindNamed(shot.bone) : nullptr;
  const glm::vec3 from = (bone ? bone->transform : figure.GetTransform()).Position();
  eye.transform.SetPosition(from + glm::vec3(shot.middle, 5));
  eye.transform.SetEuler({0, 180, 0});
  if (auto* shade = figure.Object().Get<Shade>(); shade && shade->IsEnabled()) shade->Settle();
  camera.Render();
  eye.Destroy();
}

}  // namespace app
