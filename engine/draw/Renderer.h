// Whatever cameras see. Flat things (pictures, lines, particles) are drawn through the batch, in their order; solid
// ones hide each other by depth. A camera draws flat things with a negative order, then the solid ones, then the rest.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/data/Record.h"
#include "engine/draw/Fwd.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/Material.h"
#include "engine/object/Component.h"

namespace engine {

// One look at the world, and where flat things go.
struct View {
  Batch& batch;
  glm::mat4 viewProjection{1};
  glm::vec3 eye{0}, right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
  bool orthographic = true;
  const Material* flat = nullptr;  // for pictures without a material of their own; null is the plain way
  glm::vec2 subject{0};            // of the camera's lens: where it would be and where it shows, across
};

// Something that draws the flat renderers below it by itself, so that cameras leave them out: a canvas.
class Surface {
 public:
  virtual ~Surface() = default;
};

class Renderer : public Component {
 public:
  int order = 0;

  virtual Bounds WorldBounds() const = 0;

  // Shared materials serve many renderers; whoever changes one for this renderer alone asks for its own, which is
  // copied at the first time.
  const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials_; }
  void SetMaterials(std::vector<std::shared_ptr<Material>> materials);
  Material* OwnMaterial(std::size_t index = 0);  // null when there is none
  std::vector<std::shared_ptr<Material>> OwnMaterials();

  virtual void Prepare(const Camera& camera) {}  // which is about to film it; others may film meanwhile
  virtual void Draw(const View& view) {}         // flat ones add to the view's batch
  virtual bool ShowsNothing() const { return false; }
  virtual SolidRenderer* AsSolid() { return nullptr; }

 protected:
  const Material* MaterialAt(std::size_t index) const {
    return index < materials_.size() ? materials_[index].get() : nullptr;
  }
  void OnEnable() override;
  void OnDisable() override;

  std::vector<std::shared_ptr<Material>> materials_;

 private:
  std::vector<const Material*> own_;  // those of materials_ that are this renderer's
};

}  // namespace engine
