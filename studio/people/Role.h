// People: made from the catalogue's roles, dressed in what they wore last, and moved by scenes.
//
//   Inject<PavoRoleControl> roles;
//   PavoRoleEntity* heroine = roles->GetOrCreateMainRole("pavo", "Pavo", true);  // lives on from scene to scene
//   heroine->Dress().AddDressItem({"top_001_002"});
//   heroine->Animation().Play("du_tops");
#pragma once

#include "studio/people/CharacterAnimation.h"
#include "studio/people/RoleDress.h"
#include "studio/wardrobe/DressState.h"

namespace studio {

enum class PavoRoleBoneID { None, Root, Head, Body };
ENUM_NAMES(PavoRoleBoneID, None, Root, Head, Body)
enum class PavoRoleRendererID { None, Head, Body, Eyelash, EyeBall, EyeBrow, EyeLine };
ENUM_NAMES(PavoRoleRendererID, None, Head, Body, Eyelash, EyeBall, EyeBrow, EyeLine)

// How somebody looks whom no player shapes. The names are those of content/cast.
struct PersonLook {
  std::string head = "head", hairColor = "haircolor_001";
  std::string eyes = "eye_003", brows = "eyebrow_001";
  std::string lashes, lips, lids;  // make-up; men have none of it
  engine::Color skin{1, .894f, .824f};
  std::vector<std::string> clothes;  // hair, too; empty: the basic ones
  float height = 1;                  // children are smaller
  FIELDS(PersonLook, head, hairColor, eyes, brows, lashes, lips, lids, skin, clothes, height)
};

// Lies below her feet, and moves with her.
class PavoRoleShadow : public Component {
 public:
  glm::vec3 ShadowSize{7, 1, 7};  // of one who stands
  float ShadowStrength = .42f;
  glm::vec3 FollowOffset{0};                                        // from whom it follows
  glm::vec3 ShadowAngles{0};                                        // in degrees
  bool FollowInLocalSpace = true, ShadowAnglesInLocalSpace = true;  // they turn with her
  FIELDS(PavoRoleShadow, ShadowSize, ShadowStrength, FollowOffset, ShadowAngles, FollowInLocalSpace,
         ShadowAnglesInLocalSpace)

  Ref<SceneObject> FollowTarget;
  void EnableFollowFreezeY(float height) { followFreezeY_ = height; }  // above the floor that she stands on
  void DisableFollowFreezeY() { followFreezeY_.reset(); }              // it rises with whom it follows

 protected:
  void OnLateUpdate(float seconds) override;

 private:
  std::optional<float> followFreezeY_ = .01f;
};

class PavoRoleEntity : public framework::GameView {
 public:
  bool Init(const PavoRoleHolder& role, std::string dressRecordKey, bool recordDress,
            const std::vector<std::string>& outfit);
  void Become(const PersonLook& look);  // all but her clothes

  PavoRoleDress& Dress() { return *dress_; }
  Figure& Body() { return *figure_; }
  PZCharacterAnimation& Animation() { return *animation_; }
  PavoRoleShadow* Shadow() const { return shadow_.Get(); }  // null for roles without

  SkinnedMeshRenderer* GetRenderer(PavoRoleRendererID id) const;  // null while she wears nothing with it
  SceneObject* GetBone(PavoRoleBoneID id) const;

 private:
  friend class PavoRoleDress;
  void TellDressed();

  Inject<PavoAssetControl> assets;
  Inject<PavoDressStateModel> dressState;
  Inject<PavoRoleDressedSignal> dressed;
  std::string dressRecordKey_;
  bool isRecorded_ = false;
  const PavoRoleBodyHolder* names_ = nullptr;
  Ref<Figure> figure_;
  std::optional<PavoRoleDress> dress_;
  Ref<PZCharacterAnimation> animation_;
  Ref<PavoRoleShadow> shadow_;
};

class PavoRoleControl {
 public:
  // By this name her clothes are saved.
  static std::string GetRoleKey(const std::string& roleId, const std::string& roleName) {
    return roleId + "|" + roleName;
  }

  // Null when the catalogue has nobody like that. A main role is the same for all who ask. Others begin in `clothes`,
  // and in basic ones where these leave her bare.
  PavoRoleEntity* GetOrCreateMainRole(const std::string& roleId, const std::string& roleName, bool recordDress);
  PavoRoleEntity* CreateTempRole(const std::string& roleId, const std::string& roleName, SceneObject* parent,
                                 bool recordDress, const std::vector<std::string>& clothes = {});
  bool DestoryMainRole(const std::string& roleId, const std::string& roleName);

  // In which she begins: what she wore last, else her basic clothes.
  std::vector<std::string> GetRoleInitDressItemIds(const std::string& roleId, const std::string& roleName);

  Ref<PavoRoleEntity> CurRole;  // whom the scene is about

 private:
  Inject<framework::GameApplication> kernel_;
  Inject<PavoAssetControl> assetControl;
  Inject<PavoDressStateModel> DressStateModel;
  std::map<std::string, Ref<PavoRoleEntity>> m_Roles;
};

}  // namespace studio
