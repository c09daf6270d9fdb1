// What a garment that a show asks for is called and how it looks in lists.
#pragma once

#include "studio/core/GlobalData.h"
#include "studio/design/DesignConfig.h"

namespace game {

struct GarmentKind {
  studio::DIYSceneType type;
  studio::PavoSceneID designer;
  const char *text, *icon;
};
const GarmentKind& KindOf(std::string_view dressID);  // "top_001"; a top when nothing fits

}  // namespace game
