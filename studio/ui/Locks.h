// What keeps an item from the player: a price, a level, or a video to be watched. The control sits on the item's button
// and shows one of four labels; who owns what is known to a lock-state model:
//
//   lock->InitState({.itemId = "dress_003", .price = 455}, dressState.Share());
#pragma once

#include <set>

#include "engine/object/ComponentTypes.h"
#include "framework/data/Models.h"
#include "studio/core/AdsControl.h"

namespace studio {

class PavoMainController;

enum class PavoLockType { Non = 0, RV = 1, Gold = 3, Level = 4 };  // as data tables have it; RV: a rewarded video
ENUM_NAMES(PavoLockType, Non, RV, Gold, Level)

struct PavoLockableItemData {
  std::string itemId;
  int price = 0;  // in coins
  int level = 0;  // that the player needs
  PavoLockType lockType = PavoLockType::Non;
  bool tempUnlockAsPurchased = true;  // else an item unlocked by a video still has its price
  std::string flurryKey;
};

class IPavoLockStateModel {
 public:
  virtual ~IPavoLockStateModel() = default;
  virtual void TempUnlockItem(const std::string& id) = 0;  // until it is cleared, at the latest until the next start
  virtual bool IsTempUnlocked(const std::string& id) const = 0;
  virtual void ClearTempUnlockFlags() = 0;
  virtual void PurchaseItem(const std::string& id) = 0;
  virtual bool IsItemPurchased(const std::string& id) const = 0;
};

// The base of records that keep what was bought. A record adds its own fields and GetStateName:
//
//   struct PavoDressStateData : PavoLockableStateData {
//     FIELDS_AFTER(PavoLockableStateData, PavoDressStateData, roleDressItemIds)
struct PavoLockableStateData {
  std::vector<std::string> purchasedItemIds;  // in the order in which they were bought
  FIELDS(PavoLockableStateData, purchasedItemIds)
};

template <class TData>
class PavoLockableStateModel : public framework::StateModel<TData>, public IPavoLockStateModel {
 public:
  void TempUnlockItem(const std::string& id) override { tempUnlocked_.insert(id); }
  bool IsTempUnlocked(const std::string& id) const override { return tempUnlocked_.contains(id); }
  void ClearTempUnlockFlags() override { tempUnlocked_.clear(); }
  void RemoveTempUnlockedItem(const std::string& id) { tempUnlocked_.erase(id); }
  std::vector<std::string> GetTempUnlockedItemIdSet() const { return {tempUnlocked_.begin(), tempUnlocked_.end()}; }

  bool IsItemPurchased(const std::string& id) const override {
    return std::ranges::find(this->_data.purchasedItemIds, id) != this->_data.purchasedItemIds.end();
  }
  void PurchaseItem(const std::string& id) override { PurchaseItems({id}); }
  void PurchaseItems(const std::vector<std::string>& ids) {  // saved at once, if any is new
    const std::size_t before = this->_data.purchasedItemIds.size();
    for (const std::string& id : ids)
      if (!IsItemPurchased(id)) this->_data.purchasedItemIds.push_back(id);
    if (this->_data.purchasedItemIds.size() != before) this->Save();
  }
  void RemovePurchaseItem(const std::string& id) {
    std::erase(this->_data.purchasedItemIds, id);
  }  // not saved by itself

 private:
  std::set<std::string> tempUnlocked_;
};

class PavoLockableStateControl : public framework::GameView, public IPavoLockableStateControl {
 public:
  enum class LabelState { None, GetFree, Lock, Price, Level };  // None: it can be used

  Ref<SceneObject> m_GetFreeLabel, m_LockLabel, m_PriceLabel, m_LevelLabel;  // any may be missing
  Ref<SceneObject> veil;  // lies over the item while no coins can buy it
  FIELDS(PavoLockableStateControl, m_GetFreeLabel, m_LockLabel, m_PriceLabel, m_LevelLabel, veil)

  Event<> OnReleased;  // the player has just got it
  std::function<void()> onTempUnlocked = [this] { OnReleased(); };

  // Without a model nothing counts as bought.
  virtual void InitState(PavoLockableItemData data, std::shared_ptr<IPavoLockStateModel> model);
  virtual void UpdateState();
  LabelState State() const { return m_LabelState; }
  bool IsLocked() const { return m_LabelState != LabelState::None && m_LabelState != LabelState::Price; }
  bool IsPurchased() const { return m_LabelState == LabelState::None; }

  virtual void Work() { TryUnlock(); }  // the tap on an item that is not the player's yet
  void TryUnlock();                     // offers the video, if one is to be had
  virtual bool Purchase();              // records it; whoever calls it has taken the coins

  std::string GetRVKey() const override { return m_StateData.itemId; }
  void OnRvReleased() override;
  const std::string& FlurryKey() const {
    return m_StateData.flurryKey.empty() ? m_StateData.itemId : m_StateData.flurryKey;
  }

 protected:
  void AddListeners() override;
  virtual LabelState GetLabelState() const;
  virtual void SetState(LabelState) {}  // told after each update
  virtual int GetGameLevel() const { return 1; }

  PavoLockableItemData m_StateData;
  std::shared_ptr<IPavoLockStateModel> m_StateModel;

 private:
  void InitNumber(const Ref<SceneObject>& label, int number);

  Inject<PavoMainController> mainController;
  Inject<UpdateRvStatusSignal> refreshRvSignal;
  bool m_IsInited = false;
  LabelState m_LabelState = LabelState::None;
  Connection refreshes_;
};
ENUM_NAMES(PavoLockableStateControl::LabelState, None, GetFree, Lock, Price, Level)

}  // namespace studio
