#include "game/diy/board/StillScene.h"

#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"

namespace game {

void StillScene::OnLateUpdate(float) {
  constexpr int settled = 3;  // then all stands where it belongs in this window
  const glm::vec2 window = GetWorld().interface->Window();
  if (std::exchange(window_, window) != window) {
    Release();
    frames_ = 0;
  }
  if (++frames_ == settled) Film();
}

void StillScene::Film() {
  camera_ = engine::Camera::Main(GetWorld());
  if (!camera_) return;
  engine::RenderTexture::Options options;
  options.format = engine::PixelFormat::Rgb24;  // needs no blending
  const auto film =
      std::make_shared<engine::RenderTexture>(static_cast<int>(window_.x), static_cast<int>(window_.y), options);
  camera_->target = film;
  camera_->Render();
  camera_->target = nullptr;
  camera_->SetEnabled(false);

  picture_ = GetWorld().AddObject("StillScene");
  picture_->Add<engine::Canvas>().order = -100;  // behind all others
  auto& shown = picture_->Add<engine::RawPicture>();
  shown.texture = film;
  shown.catchesPointer = false;
}

void StillScene::Release() {
  if (camera_) camera_->SetEnabled(true);
  if (picture_) picture_->Destroy();
  camera_ = nullptr;
}

}  // namespace game
