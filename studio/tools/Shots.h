// Pictures of scenes and things, and where they are kept.
//
//   const auto photo = PZShot::CaptureCameras({x, 0, 512, 512}, {camera});
//   PZShot::SaveTextureToPersistentDataPath(*photo, "Photo_" + id);
#pragma once

#include "engine/data/Rect.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "studio/Fwd.h"

namespace studio {

using engine::Camera;
using engine::Image;
using engine::PixelFormat;
using engine::Rect;
using engine::Texture;

// Areas are in pixels of the screen from its lower left.
namespace PavoShot {

struct Options {
  float scaleFactor = 1;  // of the picture and of the area within it
  PixelFormat format = PixelFormat::Rgba32;
  int antiAliasing = 1;   // samples a pixel
  bool fixAlpha = false;  // the ground is cut away: it films on black and on white and compares
};
// The main camera if none is given. Null without a camera, or for a format that no camera can film.
std::shared_ptr<Texture> CaptureScreen(const World& world, Rect area, Camera* camera, const Options& options);

// Both show one thing, on white and on black.
engine::Pixel CorrectWhiteBgColor(engine::Pixel white, engine::Pixel black);

}  // namespace PavoShot

namespace PZShot {

std::shared_ptr<Texture> CaptureCameras(const Rect& area, const std::vector<Camera*>& cameras);  // one above the other
std::shared_ptr<Texture> GetScreenShot(const World& world, float ratio);
// The middle of the screen, all of its height; the width is that on a screen 768 high.
std::shared_ptr<Texture> GetScreenShotWithWidth(Camera& camera, float width, PixelFormat format);
std::shared_ptr<Texture> GetScreenShotWithRect(Camera& camera, const Rect& area, PixelFormat format);
std::shared_ptr<Texture> GetScreenShotWithRectaa(Camera& camera, const Rect& area);  // with fine edges

Image ScaleTexture(const Image& source, int width, int height);

// Among what may be lost; no path when it could not be written.
std::string SaveTexture(const World& world, const std::string& fileName, Texture& texture);
// What the disk does not take waits in machine.lateFiles.
void SaveTextureToPersistentDataPath(const World& world, Texture& texture, const std::string& name);
std::filesystem::path GetTexturePersistentDataPath(const World& world, const std::string& name);
void DeleteTextureInPersistentDataPath(const World& world, const std::string& name);

}  // namespace PZShot

}  // namespace studio
