// Kinds of make-up. What there is of each is the game's.
#pragma once

#include "engine/data/Record.h"
#include "engine/draw/Image.h"

namespace studio {

enum class PavoMakeupCategory {
  None,
  Eyebrow,
  Eyecolor,
  Eyelash,
  Eyeline,
  Eyeshadow,
  Lipgloss,
  Lipstick,
  Cheek,
  Painting
};
ENUM_NAMES(PavoMakeupCategory, None, Eyebrow, Eyecolor, Eyelash, Eyeline, Eyeshadow, Lipgloss, Lipstick, Cheek,
           Painting)

enum class PavoMakeupPaintLayer { Head_Layer1, Head_Layer2, EyeLash };  // a texture of her face each

enum class PavoMakeupPaintType {
  ChangeTexture,  // is there as a whole as soon as it touches the place, instead of what was there
  PaintTexture
};

// Kinds may share a texture: there each has a layer of its own.
struct PavoMakeupCategoryData {
  PavoMakeupCategory Category;
  PavoMakeupPaintLayer PaintLayer;
  int paintLayerId;           // higher ones lie above
  float BrushSize;            // in pixels of the texture
  const char* paintMaskPath;  // where it belongs; none: everywhere
  const char* texturePath;    // of an item, by its number from 1 on
  int count;
  const engine::Pixel* colors = nullptr;  // of the items, when one drawing in white serves them all
  PavoMakeupPaintType paintType = PavoMakeupPaintType::PaintTexture;
};

struct PavoMakeupItemData {
  const PavoMakeupCategoryData* kind;
  int m_Index;  // from 0 on
};

}  // namespace studio
