// Everything that can be worn, and everybody who can wear it. The press lists the items (content/cast); what they cost
// and who the people are stands in resources/asset_config. An item's id answers for all the rest:
//
//   const PavoDressItemHolder* item = assetControl->ConfigHolder().GetItemHolder("dress_003_002");
//   item->category->id   item->offer->price   item->LoadIconImage(picture, true)
//
// What is damaged in these files is told in the log with file and line, and left out.
#pragma once

#include "engine/assets/Assets.h"
#include "framework/kernel/GameApplication.h"
#include "studio/wardrobe/CoverLayers.h"
#include "studio/wardrobe/Offers.h"

namespace engine {
class Picture;
}

namespace studio {

// An asset by its path, which may have an ending.
struct PavoAssetHolder {
  std::string assetPath;
  FIELDS(PavoAssetHolder, assetPath)

  std::string AssetPathWithoutExtension() const;
};
using PavoAssetMaterialHolder = PavoAssetHolder;
struct PavoAssetSpriteHolder : PavoAssetHolder {
  PavoAssetMaterialHolder materialHolder;  // with which interfaces draw it; none: the usual one
  FIELDS_AFTER(PavoAssetHolder, PavoAssetSpriteHolder, materialHolder)
};
struct PavoAssetModelHolder : PavoAssetHolder {          // a template
  std::vector<PavoAssetMaterialHolder> materialHolders;  // none: those that it comes with
  std::vector<std::string> targetSmrs;                   // only these renderers are worn; none: all
  FIELDS_AFTER(PavoAssetHolder, PavoAssetModelHolder, materialHolders, targetSmrs)
};

struct PavoDressCategoryHolder;
struct PavoDressSceneItemHolder;

// From where things are seen best.
enum class DressView { Whole, Face, Feet };
ENUM_NAMES(DressView, Whole, Face, Feet)

// A kind of thing to wear, such as glasses: all that scenes know of it. Its row stands in content/cast/categories.json.
struct DressKind {
  std::string id;  // with it the ids of its items begin
  DressView view = DressView::Whole;
  std::string effect, greeting;                           // what sparkles when it is put on, and how she shows it
  PavoDressCoverLayer hides = PavoDressCoverLayer::None;  // of what could be seen without it
  FIELDS(DressKind, id, view, effect, greeting, hides)
};
std::string_view KindOf(std::string_view itemId);  // "top" of "top_001_002", and of the design "diy_top_001_final"

struct PavoDressItemHolder {
  std::string id;
  PavoDressCoverLayer coverLayerId = PavoDressCoverLayer::None;
  std::vector<PavoAssetModelHolder> modelHolders;
  std::vector<PavoAssetSpriteHolder> spriteHolders;  // the first is its icon
  FIELDS(PavoDressItemHolder, id, coverLayerId, modelHolders, spriteHolders)

  PavoDressCoverLayer CoverLayer() const;                               // its category's, if it has none of its own
  void LoadIconImage(engine::Picture& picture, bool nativeSize) const;  // one without an icon changes nothing

  const PavoDressCategoryHolder* category = nullptr;
  const DressKind* kind = nullptr;
  const PavoRoleDressItemHolder* offer = nullptr;  // its price and lock; null for what is in no shop
  const PavoDressSceneItemHolder* LinkedSceneItemHolder = nullptr;
};

struct PavoDressCategoryHolder {
  std::string id;
  PavoDressCoverLayer coverLayerId = PavoDressCoverLayer::None;  // of items that have none of their own
  bool isMain = false;                                           // something of it is always worn
  std::string icon, title;                                       // of its tab
  PavoLockType lockType = PavoLockType::Non;
  std::vector<std::string> goesWith{"top", "bottom", "shoes", "accessories"};  // other categories
  std::vector<DressKind> kinds;
  FIELDS(PavoDressCategoryHolder, id, coverLayerId, isMain, icon, title, lockType, goesWith, kinds)

  DressView View() const { return kinds.empty() ? DressView::Whole : kinds[0].view; }
  bool IsInRandomSuit(engine::Random& random) const { return isMain || random.Float(0, 1) <= .5f; }

  engine::OrderedMap<std::string, PavoDressItemHolder> ItemHolderDic;
};

// ---------------------------------------------------------------- what is worn where

struct PavoDressSceneItemHolder {
  std::string id;
  FIELDS(PavoDressSceneItemHolder, id)

  const PavoDressItemHolder* LinkedDressItemHolder = nullptr;  // null for what the catalogue lacks
};
struct PavoDressSceneCategoryHolder {
  std::string id;
  std::vector<PavoDressSceneItemHolder> itemHolders;
  FIELDS(PavoDressSceneCategoryHolder, id, itemHolders)
};
struct PavoDressSceneHolder {
  std::string id;
  std::vector<PavoDressSceneCategoryHolder> categoryHolders;
  FIELDS(PavoDressSceneHolder, id, categoryHolders)

  const PavoDressSceneCategoryHolder* GetCategoryHolder(std::string_view categoryId) const;
};

// ---------------------------------------------------------------- people

struct PavoRoleBodyHolder {  // how the parts are named that others ask for
  std::string id;
  engine::OrderedMap<std::string, std::string> bodyBones, bodyRenderers;
  FIELDS(PavoRoleBodyHolder, id, bodyBones, bodyRenderers)
};

struct PavoRoleHolder {
  std::string id;
  std::string boneItemId = "player";                      // her skeleton
  std::vector<std::string> basicItemIds{"head", "body"};  // worn when nothing else is
  std::string dressId = "common", bodyId = "common";
  bool enableShadow = false;
  FIELDS(PavoRoleHolder, id, boneItemId, basicItemIds, dressId, bodyId, enableShadow)
};

// ---------------------------------------------------------------- all of it

class PavoAssetConfigHolder {
 public:
  explicit PavoAssetConfigHolder(const engine::Assets& assets);
  PavoAssetConfigHolder(const PavoAssetConfigHolder&) = delete;

  const PavoDressCategoryHolder* GetCategoryHolder(const std::string& id) const { return CategoryHolderDic.Find(id); }
  const PavoDressItemHolder* GetItemHolder(const std::string& itemId) const {
    const auto* found = ItemHolderDic.Find(itemId);
    return found ? *found : nullptr;
  }
  const PavoDressItemHolder* GetItemHolder(const std::string& categoryId, const std::string& itemId) const;
  std::vector<const PavoDressItemHolder*> GetItemHolders(const std::vector<std::string>& itemIds) const;  // known ones
  // Where an id is missing, "common" takes its place; null when that is missing, too.
  PavoRoleDressHolder* GetRoleDressHolder(const std::string& dressId) { return Find(RoleDressHolderDic, dressId); }
  PavoRoleBodyHolder* GetRoleBodyHolder(const std::string& bodyId) { return Find(RoleBodyHolderDic, bodyId); }
  PavoRoleHolder* GetRoleHolder(const std::string& roleId) { return Find(RoleHolderDic, roleId); }

  // The same garment under an id of its own, for what players make of it. Null when there is no such garment.
  const PavoDressItemHolder* CloneDressItemHolder(const std::string& itemId, const std::string& newId);

  // Null when there is none: a category by chance may be empty, and is not drawn again.
  const PavoDressItemHolder* GetRandomItemHolder(engine::Random& random) const;
  const PavoDressItemHolder* GetRandomItemHolder(const std::string& categoryId, engine::Random& random) const;
  std::vector<std::string> GetRandomSuitCategoryIds(const std::vector<std::string>& ids, engine::Random& random) const;

  std::string PrintContent() const;  // all of it, for somebody who looks for a slip

  engine::OrderedMap<std::string, PavoDressCategoryHolder> CategoryHolderDic;
  engine::OrderedMap<std::string, PavoDressItemHolder*> ItemHolderDic;
  engine::OrderedMap<std::string, PavoDressSceneHolder> SceneHolderDic;
  engine::OrderedMap<std::string, PavoRoleDressHolder> RoleDressHolderDic;
  engine::OrderedMap<std::string, PavoRoleBodyHolder> RoleBodyHolderDic;
  engine::OrderedMap<std::string, PavoRoleHolder> RoleHolderDic;

 private:
  template <class Holder>
  static Holder* Find(engine::OrderedMap<std::string, Holder>& all, const std::string& id) {
    Holder* found = all.Find(id);
    return found ? found : all.Find("common");
  }
  void ReadCategory(const Json& category, const std::string& file);
  void ReadRoleDress(const Json& dress, const std::string& file);
  void LinkScenes();
  void LinkOffers();
};

// Reads the catalogue when somebody first asks for it, and keeps it for the whole run.
class PavoAssetControl {
 public:
  PavoAssetConfigHolder& ConfigHolder();

 private:
  Inject<framework::GameApplication> kernel_;
  std::optional<PavoAssetConfigHolder> configHolder_;
};

}  // namespace studio
