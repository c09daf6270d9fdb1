// Taking pictures of what a camera sees, and changing them.
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "framework/kernel/Fwd.h"

namespace framework {

// A camera with the same settings on an object of its own.
engine::Camera& CloneCamera(const engine::Camera& camera);
std::vector<engine::Camera*> CloneCameras(const std::vector<engine::Camera*>& cameras);

// Films what a camera sees at that moment into a texture of the window's size, whenever it is told to.
class CaptureCamera {
 public:
  explicit CaptureCamera(const engine::Camera& camera);
  ~CaptureCamera();
  CaptureCamera(const CaptureCamera&) = delete;

  void Capture();
  const std::shared_ptr<engine::RenderTexture>& Texture() const { return texture_; }

 private:
  Ref<const engine::Camera> source_;
  Ref<engine::Camera> camera_;
  std::shared_ptr<engine::RenderTexture> texture_;
};

// Draws the picture of the camera on its object through a material.
class ShaderProcessor : public Component, public engine::PictureFilter {
 public:
  std::shared_ptr<engine::Material> material;
  FIELDS(ShaderProcessor, material)

  void Apply(const engine::Texture& picture) override;
};

}  // namespace framework
