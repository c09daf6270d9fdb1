// The make-up that there is, and what somebody wears of it.
#pragma once

#include <span>

#include "engine/device/Random.h"
#include "studio/paint/Makeup.h"

namespace game {

using studio::PavoMakeupCategory;

struct GameCharacterMakeupData {
  PavoMakeupCategory m_CurMakeupCategory = PavoMakeupCategory::None;
  int m_Index = 0;
  FIELDS(GameCharacterMakeupData, m_CurMakeupCategory, m_Index)
};

namespace GameMakeupFaceData {

std::span<const studio::PavoMakeupCategoryData> GetCategoryList();
const studio::PavoMakeupCategoryData* GetCategoryData(PavoMakeupCategory category);  // null for one without paint

std::string ItemId(PavoMakeupCategory category, int index);  // such as "Eyeshadow_002"
// The level of the player in which it is new; it wants a video. None for what everybody has.
std::optional<int> Semester(PavoMakeupCategory category, int index);

}  // namespace GameMakeupFaceData

// In place of others of its kind; lipstick and gloss take each other's place. Below 0 it is wiped off.
void Wear(std::vector<GameCharacterMakeupData>& makeup, PavoMakeupCategory category, int index);

std::vector<GameCharacterMakeupData> RandomMakeup(engine::Random& random);

}  // namespace game
