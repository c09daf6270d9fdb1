/*
 * Turns a touch outside the interface into facts about the nearest triangle of a figure and marks
 * the spot. Pick finds the triangle and stores its three corners and the share of each; Follow
 * uses these every frame to place the mark again as the mesh moves. Both panel and mark go when
 * the reading time has run out or a pick meets nothing.
 */
#include "app/showroom/Picker.h"

#include <fmt/core.h>

#include "engine/draw/Collider.h"
#include "engine/draw/SolidRenderer.h"
#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"

namespace app {

using namespace engine;

namespace {
constexpr float readingSeconds = 6;
}

void Picker::OnStart() {
  GameView::OnStart();
  panel->SetActive(false);
  mark->SetActive(false);
}

void Picker::OnLateUpdate(float seconds) {
  left_ -= seconds;
  const auto& touches = GetWorld().machine.input->Touches();
  if (!touches.empty() && !GetWorld().interface->events.IsOverInterface(touches[0].position)) Pick(touches[0].position);
  Follow();
}

void Picker::Pick(glm::vec2 at) {
  // Bent as she stands at this moment; colliders meet meshes at rest.
  const Ray ray = camera->ScreenRay(at);
  std::optional<RayHit> nearest;
  // Without a figure of its own it looks at the role who is current at the time of the touch.
  const SceneObject& who = figure ? *figure : roles->CurRole->Object();
  for (auto* renderer : who.FindAll<SkinnedMeshRenderer>()) {
    auto& collider = renderer->Object().GetOrAdd<MeshCollider>();
    // Baked anew for each pick, since the pose has changed since the last; the collider itself is
    // kept and used again.
    collider.mesh = renderer->Bake();
    const auto hit = collider.Cast(ray);
    // The ray may pass through hair, clothes and body, so all are tried and the smallest distance
    // wins.
    if (hit && (!nearest || hit->distance < nearest->distance)) nearest = hit;
  }
  part_ = nearest ? nearest->Object().Get<SolidRenderer>() : nullptr;
  panel->SetActive(nearest.has_value());
  mark->SetActive(nearest.has_value());
  if (!nearest) return;
  left_ = readingSeconds;

  const MeshData& mesh = part_->mesh->Data();
  const auto& vertices = part_->Vertices();
  // Three indices make a triangle: number 5 starts at index 15.
  const auto first = static_cast<std::size_t>(nearest->triangle) * 3;
  std::copy_n(&mesh.triangles[first], 3, corners_);
  const auto on =
      Meet(ray, vertices[corners_[0]].Position(), vertices[corners_[1]].Position(), vertices[corners_[2]].Position());
  // The shares say how much each corner counts at the spot. If the ray misses the triangle in
  // these vertices, equal thirds put the mark at its centre.
  shares_ = on ? on->shares : glm::vec3(1 / 3.f);

  title->text = nearest->Object().Name();
  text->text = fmt::format("triangle {}\nfirst {:.3f}  {:.3f}\nsecond {:.3f}  {:.3f}\nnormal {:.2f}  {:.2f}  {:.2f}",
                           nearest->triangle, nearest->uv.x, nearest->uv.y, nearest->uv2.x, nearest->uv2.y,
                           nearest->normal.x, nearest->normal.y, nearest->normal.z);
}

void Picker::Follow() {
  if (!part_ || left_ <= 0) {
    panel->SetActive(false);
    mark->SetActive(false);
    return;
  }
  const auto& vertices = part_->Vertices();
  glm::vec3 spot(0);
  // With shares of .5, .25 and .25 the spot lies halfway between the first corner and the middle
  // of the opposite edge.
  for (int i = 0; i < 3; ++i) spot += shares_[i] * vertices[corners_[i]].Position();
  mark->transform.SetPosition(GetWorld().interface->ToWorld(glm::vec2(camera->WorldToScreen(spot))));
}

}  // namespace app
