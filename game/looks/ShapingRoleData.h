// Puts a look on somebody: the one place that knows what the numbers of a look mean.
//
//   looks->SetRoleData(*model, globalData->GetModelDB(3));        // anybody; nothing is saved
//   looks->Choose(*heroine, ShapingCategory::Nose, 4);            // the player's choice for the current role, saved
#pragma once

#include "game/foundation/GlobalData.h"
#include "game/looks/HairColors.h"
#include "studio/paint/MakeupControl.h"
#include "studio/people/Role.h"

namespace game {

using studio::PavoRoleEntity;

enum class ShapingCategory { None, Eye, Face, Mouth, Nose, Skin, Eyebrow, Eyecolor, Role, Hair, HairColor };
ENUM_NAMES(ShapingCategory, None, Eye, Face, Mouth, Nose, Skin, Eyebrow, Eyecolor, Role, Hair, HairColor)

// Somebody of the town. Her make-up is painted as the player's own is, instead of what came with her face.
struct TownLook : studio::PersonLook {
  std::vector<GameCharacterMakeupData> makeup;
  FIELDS_AFTER(studio::PersonLook, TownLook, makeup)
};

class ShapingRoleData {
 public:
  void SetRoleData(PavoRoleEntity& role, const GameRoleDB& look);
  void SetRoleData(PavoRoleEntity& role, const TownLook& look);  // all but her clothes
  PavoRoleEntity* CreateTempRole(const TownLook& look, const std::string& roleName, SceneObject* parent);

  void SetAllMakeupData(PavoRoleEntity& role, const std::vector<GameCharacterMakeupData>& makeup);
  void SetPart(PavoRoleEntity& role, ShapingCategory category, int index, float seconds = 0);

  // One of the player's own people, as she was saved. She is made once and stays for the whole run, with all that was
  // done to her since; null when the catalogue lacks her.
  PavoRoleEntity* GetMainRole(GameRoleID id);

  static void ResetHeadTexture(PavoRoleEntity& role);  // nothing that was painted on her is left

  // One of six whole faces, hair included; saved. The category Role has them, too.
  void ChangeRoleAllShapingSet(PavoRoleEntity& role, int index);

  // What a category does not have clears a shape, and leaves all else as it is.
  void Choose(PavoRoleEntity& role, ShapingCategory category, int index);
  bool GetItemSelect(ShapingCategory category, int index) const;  // whether the current role has it

 private:
  void Shape(PavoRoleEntity& role, ShapingCategory category, int index, float seconds);

  Inject<GameGlobalData> globalData;
  Inject<HairColorConfig> hairColors;
  Inject<studio::PavoRoleControl> roleControl;
  studio::MakeupArtist artist_;
  std::set<GameRoleID> loaded_;
  std::map<ShapingCategory, engine::TweenId> flows_;  // of the face into a new shape
};

}  // namespace game
