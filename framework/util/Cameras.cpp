#include "framework/util/Cameras.h"

#include "engine/draw/Graphics.h"
#include "engine/frame/World.h"

namespace framework {

using engine::Camera;
using engine::Graphics;

Camera& CloneCamera(const Camera& camera) {
  auto& clone = camera.GetWorld().AddObject(camera.Object().Name() + "_clone").Add<Camera>();
  clone.CopyFrom(camera);
  return clone;
}

std::vector<Camera*> CloneCameras(const std::vector<Camera*>& cameras) {
  std::vector<Camera*> clones;
  for (const Camera* camera : cameras) clones.push_back(&CloneCamera(*camera));
  return clones;
}

CaptureCamera::CaptureCamera(const Camera& camera) : source_(camera), camera_(CloneCamera(camera)) {
  const engine::Window& screen = Graphics::Get().Screen();
  camera_->SetEnabled(false);
  texture_ = std::make_shared<engine::RenderTexture>(screen.Width(), screen.Height());
}

void CaptureCamera::Capture() {
  if (source_) camera_->CopyFrom(*source_);  // it may have moved or taken another size since
  camera_->target = texture_;
  camera_->Render();
}

CaptureCamera::~CaptureCamera() {
  if (camera_) camera_->Object().Destroy();
}

void ShaderProcessor::Apply(const engine::Texture& picture) {
  material ? Graphics::Get().Fill(picture, *material) : Graphics::Get().Fill(picture);
}

}  // namespace framework
