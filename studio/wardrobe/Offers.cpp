/*
 * Sorts a role's offers by ownership, finds them by id and draws random outfits from them. Offers
 * travel as plain pointers that no list owns, so the scenes they come from must outlive the lists.
 * Searches over several scenes go through Scenes, where an empty id list stands for all of them.
 * The random picks end in DressChance::Draw, which narrows the list to what is owned if it has a
 * lock-state model, and gives null when nothing is left.
 */
#include "studio/wardrobe/Offers.h"

#include "framework/util/Collections.h"
#include "studio/wardrobe/Catalogue.h"

namespace studio {
namespace {

bool Has(const std::vector<std::string>& ids, const std::string& id) {  // no ids: all
  return ids.empty() || std::ranges::find(ids, id) != ids.end();
}

// Takes the list by value and erases from that copy, so the caller's list stays whole and the
// order is kept. The pointers are followed without a check, so none may be null.
Offers Filter(Offers offers, auto keeps) {
  std::erase_if(offers, [&](const PavoRoleDressItemHolder* offer) { return !keeps(*offer); });
  return offers;
}

}  // namespace

// ---------------------------------------------------------------- whose it is

// What costs nothing is hers, even behind a video.
Offers GetOwnedItemHoldersInList(const Offers& offers, const IPavoLockStateModel& bought, bool containTempOwned) {
  return Filter(offers, [&](const PavoRoleDressItemHolder& offer) {
    return offer.price <= 0 || bought.IsItemPurchased(offer.id) ||
           (containTempOwned && bought.IsTempUnlocked(offer.id));
  });
}

Offers GetUnOwnedItemHoldersInList(const Offers& offers, const IPavoLockStateModel& bought, bool containTempOwned) {
  return Filter(offers, [&](const PavoRoleDressItemHolder& offer) {
    // A price of 0 is not enough here: the lock must be Non as well. An offer at price 0 with
    // another lock can therefore be in this list and in that of GetOwnedItemHoldersInList at once.
    const bool isFree = offer.lockType == PavoLockType::Non && offer.price <= 0;
    // With containTempOwned set, both functions let in what is opened for a time. The flag widens
    // either list and does not move an offer from one to the other.
    return !isFree && !bought.IsItemPurchased(offer.id) && (containTempOwned || !bought.IsTempUnlocked(offer.id));
  });
}

Offers PavoRoleDressHolder::GetUnOwnedItemHolders(const IPavoLockStateModel& bought, bool containTempOwned,
                                                  const Ids& sceneIds, const Ids& categoryIds) {
  Offers all;
  const auto add = [&](const Offers& offers) {
    for (auto* offer : GetUnOwnedItemHoldersInList(offers, bought, containTempOwned)) all.push_back(offer);
  };
  for (PavoRoleDressSceneHolder* scene : Scenes(sceneIds)) {
    // Without categories the whole scene is taken, including offers that stand in no category. A
    // category id given twice adds its offers twice.
    if (categoryIds.empty()) add(scene->All());
    for (const std::string& category : categoryIds) add(scene->GetItemHolders(category));
  }
  return all;
}

// ---------------------------------------------------------------- by id

Offers PavoRoleDressSceneHolder::All() {
  Offers all;
  // These point into itemHolders itself, so adding to or removing from that vector afterwards may
  // leave them dangling.
  for (PavoRoleDressItemHolder& offer : itemHolders) all.push_back(&offer);
  return all;
}

Offers PavoRoleDressSceneHolder::GetItemHolders(const std::string& categoryId) const {
  const Offers* found = CategoryItemHolderDic.Find(categoryId);
  return found ? *found : Offers();
}

PavoRoleDressItemHolder* PavoRoleDressSceneHolder::GetItemHolder(const std::string& categoryId,
                                                                 std::string_view itemId) const {
  // This list is a copy that ends with the call, but the pointer found in it leads to the offer
  // itself and stays good.
  const Offers offers = GetItemHolders(categoryId);
  const auto found = std::ranges::find(offers, itemId, &PavoRoleDressItemHolder::id);
  return found == offers.end() ? nullptr : *found;
}

PavoRoleDressItemHolder* PavoRoleDressSceneHolder::GetItemHolder(std::string_view itemId) const {
  // Goes by the categories, not by itemHolders, so an offer that stands in no category gives null.
  // If several have the id, the first category in the map's order wins.
  for (const auto& [category, offers] : CategoryItemHolderDic)
    if (auto* found = GetItemHolder(category, itemId)) return found;
  return nullptr;
}

PavoRoleDressSceneHolder* PavoRoleDressHolder::GetSceneHolder(std::string_view sceneId) {
  const auto found = std::ranges::find(sceneHolders, sceneId, &PavoRoleDressSceneHolder::id);
  return found == sceneHolders.end() ? nullptr : &*found;
}

std::vector<PavoRoleDressSceneHolder*> PavoRoleDressHolder::Scenes(const Ids& sceneIds) {
  std::vector<PavoRoleDressSceneHolder*> found;
  if (sceneIds.empty())
    for (PavoRoleDressSceneHolder& scene : sceneHolders) found.push_back(&scene);
  // Scenes come in the order of the ids. Unknown ids are passed over, and an id given twice gives
  // its scene twice.
  for (const std::string& id : sceneIds)
    if (auto* scene = GetSceneHolder(id)) found.push_back(scene);
  return found;
}

std::vector<PavoRoleDressSceneHolder*> PavoRoleDressHolder::GetSceneHoldersContainCategory(const std::string& id) {
  auto found = Scenes({});
  std::erase_if(found, [&](const auto* scene) { return !scene->CategoryItemHolderDic.Has(id); });
  return found;
}

std::vector<PavoRoleDressSceneHolder*> PavoRoleDressHolder::GetSceneHoldersContainItem(std::string_view itemId) {
  auto found = Scenes({});
  std::erase_if(found, [&](const auto* scene) { return !scene->GetItemHolder(itemId); });
  return found;
}

engine::OrderedMap<std::string, Offers> PavoRoleDressHolder::CollectAllCategoryItemHolders(const Ids& sceneIds,
                                                                                           const Ids& categoryIds) {
  engine::OrderedMap<std::string, Offers> all;
  // Offers of one category are joined across scenes, in scene order, so a later draw chooses among
  // all of them together.
  for (const PavoRoleDressSceneHolder* scene : Scenes(sceneIds))
    for (const auto& [category, offers] : scene->CategoryItemHolderDic)
      if (Has(categoryIds, category)) all[category].insert(all[category].end(), offers.begin(), offers.end());
  return all;
}

// ---------------------------------------------------------------- by chance

PavoRoleDressItemHolder* DressChance::Draw(const Offers& offers) const {
  // What is opened for a time counts as owned here, so it can be drawn too.
  const Offers hers = owned ? GetOwnedItemHoldersInList(offers, *owned, true) : offers;
  return hers.empty() ? nullptr : framework::GetRandomItem(hers, random);
}

Offers PavoRoleDressSceneHolder::GetRandomSuitItemHolders(const std::vector<std::string>& categoryIds,
                                                          const DressChance& chance) const {
  Offers suit;
  // Keeps the order of categoryIds and leaves out a category from which nothing can be drawn.
  // Unlike the suit of the whole role, it neither shuffles nor asks IsInRandomSuit.
  for (const std::string& category : categoryIds)
    if (auto* drawn = chance.Draw(GetItemHolders(category))) suit.push_back(drawn);
  return suit;
}

PavoRoleDressItemHolder* PavoRoleDressHolder::GetRandomItemHolder(const DressChance& chance) {
  return sceneHolders.empty() ? nullptr : chance.Draw(framework::GetRandomItem(sceneHolders, chance.random).All());
}

PavoRoleDressItemHolder* PavoRoleDressHolder::GetRandomItemHolder(const std::string& categoryId,
                                                                  const DressChance& chance) {
  // The scene is drawn before ownership is looked at, so null may also mean that this one scene
  // has nothing owned in the category.
  const auto scenes = GetSceneHoldersContainCategory(categoryId);
  return scenes.empty() ? nullptr
                        : chance.Draw(framework::GetRandomItem(scenes, chance.random)->GetItemHolders(categoryId));
}

// The last of two things that cover each other is worn, so the categories come in random order.
Offers PavoRoleDressHolder::GetRandomSuitItemHolders(const DressChance& chance, const Ids& sceneIds,
                                                     const Ids& categoryIds) {
  std::vector<Offers> picked;
  // The first offer's linked item answers for the whole list, so the list must have an entry and
  // its link must be set.
  for (const auto& [category, offers] : CollectAllCategoryItemHolders(sceneIds, categoryIds))
    if (offers[0]->LinkedDressItemHolder->category->IsInRandomSuit(chance.random)) picked.push_back(offers);
  Offers suit;
  // Shuffles from the back: the list swapped to left - 1 is drawn from at once and not touched
  // again, as left then shrinks. With three lists the places 2, 1 and 0 are settled in turn.
  for (std::size_t left = picked.size(); left > 0; --left) {
    std::swap(picked[static_cast<std::size_t>(chance.random.Integer(0, static_cast<int>(left)))], picked[left - 1]);
    if (auto* drawn = chance.Draw(picked[left - 1])) suit.push_back(drawn);
  }
  return suit;
}

std::vector<std::string> PavoRoleDressHolder::GetRandomSuitItemIds(const DressChance& chance, const Ids& sceneIds,
                                                                   const Ids& categoryIds) {
  std::vector<std::string> ids;
  for (const auto* offer : GetRandomSuitItemHolders(chance, sceneIds, categoryIds)) ids.push_back(offer->id);
  return ids;
}

}  // namespace studio
