// How somebody looks, and the looks of the player's own people as they are saved.
#pragma once

#include "framework/data/Models.h"
#include "game/Fwd.h"
#include "game/foundation/Makeup.h"

namespace game {

enum class GameRoleID { Pavo, Companion, Model };  // Pavo is the player's heroine
ENUM_NAMES(GameRoleID, Pavo, Companion, Model)

// Numbers of what there is to choose from, each from 0 on, but hair colours from 1 on.
struct GameRoleDB {
  GameRoleID roleID = GameRoleID::Pavo;
  std::string name = "Ava";
  int eyeball = 1, eyebrow = 0, skincolor = 1;
  int facesize = 4, eyesize = 5, nosesie = 1, mouthsize = 2;
  int hairColorIndex = 1;
  std::vector<GameCharacterMakeupData> makeup;
  FIELDS(GameRoleDB, roleID, name, eyeball, eyebrow, skincolor, facesize, eyesize, nosesie, mouthsize, hairColorIndex,
         makeup)

  static GameRoleDB RandomRoleDB(engine::Random& random);
};

struct GameRoleStateData {
  static constexpr std::string_view GetStateName() { return "GameRoleState"; }
  std::string ToLogString() const { return "GameRoleStateData"; }

  GameRoleID curGameRoleId = GameRoleID::Pavo;  // who is being styled
  std::vector<GameRoleDB> roleDB;               // one of each role that was ever shown
  std::vector<GameRoleDB> roleBaiscDB;          // how they looked at first
  // No scene uses these; saves keep what they have of them.
  GameRoleDB selectRoleDB;
  engine::OrderedMap<std::string, std::string> roleDataDic;
  engine::Json TeamData = engine::Json::MakeObject();
  engine::OrderedMap<std::string, int> girlTeamDress, boyTeamDress;
  FIELDS(GameRoleStateData, curGameRoleId, roleDB, roleBaiscDB, selectRoleDB, roleDataDic, TeamData, girlTeamDress,
         boyTeamDress)
};

class GameRoleStateModel : public framework::StateModel<GameRoleStateData> {
 public:
  GameRoleID curGameRoleId() const { return _data.curGameRoleId; }
  void SetCurGameRoleId(GameRoleID role) { Store(_data.curGameRoleId, role); }
  // Changed in place, then saved.
  std::vector<GameRoleDB>& roleDB() { return _data.roleDB; }
  std::vector<GameRoleDB>& roleBaiscDB() { return _data.roleBaiscDB; }
  void PublicSave() { Save(); }
};

}  // namespace game
