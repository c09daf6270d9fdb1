// Pictures that a garment wears while it is designed. Each of its materials has two: one for patterns, and above it one
// for paint and stickers. What lies on a canvas stays there as objects, in the order in which they came; a camera films
// them into the picture whenever something has changed.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/SolidRenderer.h"
#include "game/Fwd.h"

namespace game {

class DIYCanvas : public Component {
 public:
  static constexpr float CanvasSize = 256;  // units to each side
  static constexpr int layer = 29;          // that only canvases film

  void Init(std::shared_ptr<engine::Material> cloth, const char* property);

  // In front of all that is there already. False when there is no more room.
  bool PutInItem(SceneObject& item, glm::vec2 uv);
  void MoveTo(SceneObject& item, glm::vec2 uv);  // keeps its place in the order
  void TakeOut(SceneObject& item);               // and destroys it
  void Change() { changed_ = true; }             // something on it looks different
  SceneObject& Items() const { return *items_; }

 private:
  void OnLateUpdate(float seconds) override;

  std::shared_ptr<engine::Material> cloth_;
  std::string property_;
  std::shared_ptr<engine::RenderTexture> picture_;
  Ref<engine::Camera> camera_;
  Ref<SceneObject> items_;
  float next_ = 0;
  bool changed_ = false;
};

// On the garment: it finds the canvas under a finger.
class DIYCanvasMeshPainter : public Component {
 public:
  enum class Layer { Patterns, Decals };
  struct Hit {
    Ref<DIYCanvas> canvas;
    glm::vec2 uv{0};
    engine::RayHit ray;
    float lean = 0;  // degrees from up on the canvas to up on the cloth: skirts are cut as part of a circle
  };

  // The canvas is that of the interface, whose units count.
  void Init(engine::SolidRenderer& cloth, engine::Camera& camera, const SceneObject& canvas);
  engine::SolidRenderer& Cloth() const { return *cloth_; }

  std::optional<Hit> HitMesh(glm::vec2 screen, Layer layer) const;
  const std::vector<Ref<DIYCanvas>>& Canvases(Layer layer) const {
    return layer == Layer::Patterns ? patterns_ : decals_;
  }
  engine::Ray ScreenRay(glm::vec2 screen) const { return camera_->ScreenRay(screen); }
  glm::vec2 ToScreen(const glm::vec3& place) const { return camera_->WorldToScreen(place); }

  // How large things show at the garment, in units of the interface and of the canvases.
  float PixelsOfUnit() const;
  float InterfaceUnitsOfMetre() const;
  float UnitsOfInterface() const;  // canvas units under one of the interface

 private:
  float LeanAt(const engine::SubMesh& part, glm::vec2 uv) const;
  void OnDestroy() override;

  Ref<engine::SolidRenderer> cloth_;
  Ref<engine::Camera> camera_;
  const engine::Pane* canvas_ = nullptr;
  Ref<engine::MeshCollider> collider_;
  std::vector<Ref<DIYCanvas>> patterns_, decals_;
};

}  // namespace game
