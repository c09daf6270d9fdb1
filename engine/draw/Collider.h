// Shapes that rays can meet. A ray looks at all of them in turn: for a touch in a frame that is quick enough.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/draw/Fwd.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/LayerMask.h"
#include "engine/draw/Mesh.h"
#include "engine/object/ComponentTypes.h"

namespace engine {

struct RayHit {
  Collider* collider = nullptr;
  float distance = 0;
  glm::vec3 point{0}, normal{0};
  int triangle = -1;        // of a mesh
  glm::vec2 uv{0}, uv2{0};  // the same
  SceneObject& Object() const;
};

class Collider : public Component {
 public:
  virtual Bounds WorldBounds() const = 0;
  std::optional<RayHit> Cast(const Ray& ray, float distance = 1000);  // against this one alone

 protected:
  // In the object's own space, where the direction may have any length; distances count in it.
  virtual std::optional<RayHit> Meet(const Ray& ray) const = 0;
};

class BoxCollider final : public Collider {
 public:
  glm::vec3 center{0}, size{1};
  FIELDS(BoxCollider, center, size)

  Bounds WorldBounds() const override;

 private:
  std::optional<RayHit> Meet(const Ray& ray) const override;
};

class SphereCollider final : public Collider {
 public:
  glm::vec3 center{0};
  float radius = .5f;
  FIELDS(SphereCollider, center, radius)

  Bounds WorldBounds() const override;

 private:
  std::optional<RayHit> Meet(const Ray& ray) const override;
};

// A mesh as it is at rest; without one of its own, that of the renderer beside it. For a figure in her pose, give it
// what SkinnedMeshRenderer::Bake returns. Only the outer side of triangles counts.
class MeshCollider final : public Collider {
 public:
  std::shared_ptr<Mesh> mesh;
  FIELDS(MeshCollider, mesh)

  Bounds WorldBounds() const override;

 private:
  std::optional<RayHit> Meet(const Ray& ray) const override;
  const Mesh* Used() const;
};

// By default all layers count but number 2, which holds what lets touches through.
constexpr LayerMask touchable = LayerMask{}.Without(2);
std::vector<RayHit> CastRayAll(const World& world, const Ray& ray, float distance = 1000, LayerMask layers = touchable);
std::optional<RayHit> CastRay(const World& world, const Ray& ray, float distance = 1000, LayerMask layers = touchable);

}  // namespace engine
