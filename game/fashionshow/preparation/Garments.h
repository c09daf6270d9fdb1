// The kinds of garments: what they are called, how they look in lists, and where they are designed.
#pragma once

#include "game/Fwd.h"
#include "studio/core/GlobalData.h"
#include "studio/design/DesignConfig.h"

namespace game {

struct GarmentKind {
  studio::DIYSceneType type;
  studio::PavoSceneID designer;
  const char *text, *icon;
};
const GarmentKind& KindOf(studio::DIYSceneType type);  // a top when there is none
const GarmentKind& KindOf(std::string_view dressID);   // "top_001"

// Enters the designer. From there the way leads back to where the design was wanted.
enum class DesignFor { Street, Show };
void OpenDesigner(World& world, const std::string& dressID, DesignFor purpose);
void OpenDesigner(World& world, studio::DIYSceneType kind);  // any garment of that kind, for the street

}  // namespace game
