// Pictures of an interface: parts of the art kit, icons, and textures that the game makes itself.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Element.h"

namespace engine {

enum class PictureKind : std::uint8_t {
  Sliced,  // borders keep their width; without borders all is stretched
  Simple,  // all is stretched
  Tiled,   // repeated
  Filled,  // only a share of it shows
};
ENUM_NAMES(PictureKind, Sliced, Simple, Tiled, Filled)
ENUM_NAMES(Fill::Kind, Horizontal, Vertical, Radial)
ENUM_NAMES(Fill::Origin, Bottom, Right, Top, Left)

// The fields of a picture that change how it looks.
struct PictureLook {
  std::shared_ptr<Sprite> sprite;  // without one the rectangle is plain
  PictureKind kind = PictureKind::Sliced;
  bool keepsAspect = false;
  bool covers = false;  // keeps its aspect too, but reaches over its rectangle instead of leaving some free
  float fill = 1;       // the share that shows
  Fill::Kind fillKind = Fill::Kind::Horizontal;
  Fill::Origin fillOrigin = Fill::Origin::Left;
  bool clockwise = true;
  bool operator==(const PictureLook&) const = default;
};

class Picture : public Graphic, public PictureLook {
 public:
  FIELDS(Picture, sprite, color, material, kind, keepsAspect, covers, fill, fillKind, fillOrigin, clockwise,
         catchesPointer)

  void FitToSprite();  // takes the size that the sprite has on the canvas
  void Draw(const Brush& brush) override;
  bool TakeChanges() override;

 private:
  std::optional<PictureLook> seen_;
};

struct RawPictureLook {
  std::shared_ptr<Texture> texture;
  Rect uv{0, 0, 1, 1};
  bool operator==(const RawPictureLook&) const = default;
};

class RawPicture : public Graphic, public RawPictureLook {
 public:
  FIELDS(RawPicture, texture, uv, color, material, catchesPointer)

  void Draw(const Brush& brush) override;
  bool TakeChanges() override;

 private:
  std::optional<RawPictureLook> seen_;
};

}  // namespace engine
