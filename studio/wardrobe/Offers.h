// What is offered to whom, at which price, and what chance makes of it.
//
//   dresses->GetRandomSuitItemIds({random})               // somebody's outfit, of all there is
//   dresses->GetRandomSuitItemIds({random, &*dressState})  // the same, of what the player owns
#pragma once

#include "engine/device/Random.h"
#include "studio/ui/Locks.h"

namespace studio {

struct PavoDressItemHolder;

struct PavoRoleDressItemHolder {
  std::string id;
  int order = -1;  // for screens that sort
  int price = 0;   // in coins
  PavoLockType lockType = PavoLockType::Non;
  FIELDS(PavoRoleDressItemHolder, id, order, price, lockType)

  const PavoDressItemHolder* LinkedDressItemHolder = nullptr;
};
using Offers = std::vector<PavoRoleDressItemHolder*>;

// Free, bought, or opened for a time; and what is not hers for good.
Offers GetOwnedItemHoldersInList(const Offers& offers, const IPavoLockStateModel& bought, bool containTempOwned);
Offers GetUnOwnedItemHoldersInList(const Offers& offers, const IPavoLockStateModel& bought, bool containTempOwned);

// Chance draws from all there is, or with a lock-state model from what the player owns.
struct DressChance {
  engine::Random& random;
  const IPavoLockStateModel* owned = nullptr;

  PavoRoleDressItemHolder* Draw(const Offers& offers) const;  // null when there is nothing
};

struct PavoRoleDressSceneHolder {
  std::string id;
  std::vector<PavoRoleDressItemHolder> itemHolders;
  FIELDS(PavoRoleDressSceneHolder, id)

  engine::OrderedMap<std::string, Offers> CategoryItemHolderDic;  // of those that the catalogue has
  Offers All();
  Offers GetItemHolders(const std::string& categoryId) const;
  PavoRoleDressItemHolder* GetItemHolder(const std::string& categoryId, std::string_view itemId) const;
  PavoRoleDressItemHolder* GetItemHolder(std::string_view itemId) const;
  Offers GetRandomSuitItemHolders(const std::vector<std::string>& categoryIds, const DressChance& chance) const;
};

struct PavoRoleDressHolder {
  std::string id;
  std::vector<PavoRoleDressSceneHolder> sceneHolders;
  FIELDS(PavoRoleDressHolder, id)

  using Ids = std::vector<std::string>;  // none: all there are
  PavoRoleDressSceneHolder* GetSceneHolder(std::string_view sceneId);
  std::vector<PavoRoleDressSceneHolder*> GetSceneHoldersContainCategory(const std::string& categoryId);
  std::vector<PavoRoleDressSceneHolder*> GetSceneHoldersContainItem(std::string_view itemId);
  engine::OrderedMap<std::string, Offers> CollectAllCategoryItemHolders(const Ids& sceneIds, const Ids& categoryIds);
  Offers GetUnOwnedItemHolders(const IPavoLockStateModel& bought, bool containTempOwned, const Ids& sceneIds = {},
                               const Ids& categoryIds = {});

  PavoRoleDressItemHolder* GetRandomItemHolder(const DressChance& chance);
  PavoRoleDressItemHolder* GetRandomItemHolder(const std::string& categoryId, const DressChance& chance);
  // One thing of each main category, and of each other with a chance of one half.
  Offers GetRandomSuitItemHolders(const DressChance& chance, const Ids& sceneIds = {}, const Ids& categoryIds = {});
  std::vector<std::string> GetRandomSuitItemIds(const DressChance& chance, const Ids& sceneIds = {},
                                                const Ids& categoryIds = {});

 private:
  std::vector<PavoRoleDressSceneHolder*> Scenes(const Ids& sceneIds);
};

}  // namespace studio
