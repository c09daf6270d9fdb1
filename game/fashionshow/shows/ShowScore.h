// What a show is worth, in four parts. They grow with the player's level, so they are asked before the show's end
// counts.
#pragma once

#include "game/player/Purse.h"
#include "studio/design/CustomizedControl.h"

namespace game {

class ShowScore {
 public:
  int GetBaseScore(const FashionShowData& show) const;   // the designs
  int GetModelScore(const FashionShowData& show) const;  // who wears them, and what was rented for her
  int GetBonusScore(const FashionShowData& show) const;
  int GetTrendyScore(const FashionShowData& show) const;
  int GetScore(const FashionShowData& show) const {
    return GetBaseScore(show) + GetModelScore(show) + GetBonusScore(show) + GetTrendyScore(show);
  }

 private:
  int Scaled(int points) const;
  bool IsInFashion(const FashionShowData& show) const;

  Inject<LevelDataManager> levels_;
  Inject<studio::DIYCustomizedControl> designs_;
};

}  // namespace game
