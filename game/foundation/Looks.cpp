#include "game/foundation/Looks.h"

namespace game {

GameRoleDB GameRoleDB::RandomRoleDB(engine::Random& random) {
  GameRoleDB look;
  look.eyeball = random.Integer(0, 12);
  look.eyebrow = random.Integer(0, 16);
  look.skincolor = random.Integer(0, 6);
  for (int* shape : {&look.facesize, &look.eyesize, &look.nosesie, &look.mouthsize}) *shape = random.Integer(0, 6);
  look.hairColorIndex = random.Integer(1, 22);
  look.makeup = RandomMakeup(random);
  return look;
}

GameRoleDB GameRoleDB::RandomBattlerOrCrewDB(engine::Random& random) {
  GameRoleDB look;
  look.eyeball = random.Integer(0, 12);
  look.skincolor = random.Integer(0, 8);
  look.hairColorIndex = random.Integer(1, 22);
  return look;
}

}  // namespace game
