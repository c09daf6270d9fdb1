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
  static GameRoleDB RandomBattlerOrCrewDB(engine::Random& random);  // only colours: the face is her own
};

struct GameRoleStateData {
  static constexpr std::string_view GetStateName() { return "GameRoleState"; }
  std::string ToLogString() const { return "GameRoleStateData"; }

  GameRoleID curGameRoleId = GameRoleID::Pavo;  // who is being styled
  std::vector<GameRoleDB> roleDB;               // one of each role that was ever shown
  std::vector<GameRoleDB> roleBaiscDB;          // how they looked at first
  GameRoleDB selectRoleDB;
  engine::OrderedMap<std::string, std::string> roleDataDic;  // whatever is to be known of a role
  engine::Json TeamData = engine::Json::MakeObject();
  engine::OrderedMap<std::string, int> girlTeamDress, boyTeamDress;  // of whom in the team: the number of her dress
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

  const engine::OrderedMap<std::string, std::string>& roleDataDic() const { return _data.roleDataDic; }
  void UpdateRoleData(const std::string& role, const std::string& data) { Store(_data.roleDataDic[role], data); }

  // Who has no dress of her own has the one of her number.
  void SetRoleTeamDressIndex(bool isGirl, int role, int dress) {
    Store((isGirl ? _data.girlTeamDress : _data.boyTeamDress)[std::to_string(role)], dress);
  }
  int GetRoleTeamDressIndex(bool isGirl, int role) const {
    const int* dress = (isGirl ? _data.girlTeamDress : _data.boyTeamDress).Find(std::to_string(role));
    return dress ? *dress : role;
  }
};

}  // namespace game
