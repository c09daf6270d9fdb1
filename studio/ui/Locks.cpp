#include "studio/ui/Locks.h"

#include "engine/device/Device.h"
#include "engine/device/PlayerText.h"
#include "engine/frame/World.h"
#include "engine/ui/Text.h"
#include "studio/core/MainController.h"
#include "studio/tools/Texts.h"
#include "studio/ui/ItemList.h"

namespace studio {

void PavoLockableStateControl::AddListeners() {
  GameView::AddListeners();
  refreshes_ = refreshRvSignal->Connect(this, [this] { UpdateState(); });
}

void PavoLockableStateControl::InitState(PavoLockableItemData data, std::shared_ptr<IPavoLockStateModel> model) {
  m_StateData = std::move(data);
  m_StateModel = std::move(model);
  m_IsInited = true;
  InitNumber(m_PriceLabel, m_StateData.price);
  if (m_StateData.lockType == PavoLockType::Level) InitNumber(m_LevelLabel, m_StateData.level);
  UpdateState();
}

void PavoLockableStateControl::InitNumber(const Ref<SceneObject>& label, int number) {
  auto* text = label && number > 0 ? label->Find<engine::Text>(engine::Search::All) : nullptr;
  if (text) text->text = std::to_string(number);
}

PavoLockableStateControl::LabelState PavoLockableStateControl::GetLabelState() const {
  const auto& [id, price, level, type, unlockedIsBought, flurryKey] = m_StateData;
  const LabelState priced = price > 0 ? LabelState::Price : LabelState::None;
  if (m_StateModel && m_StateModel->IsItemPurchased(id)) return LabelState::None;
  if (type == PavoLockType::Non) return priced;
  if (m_StateModel && m_StateModel->IsTempUnlocked(id)) return unlockedIsBought ? LabelState::None : priced;
  if (type == PavoLockType::Level) return GetGameLevel() < level ? LabelState::Level : LabelState::None;
  const bool video = type == PavoLockType::RV && mainController->adsControl && mainController->adsControl->RVReady();
  return video ? LabelState::GetFree : LabelState::Lock;
}

// The picture in the list turns grey; what can be lifted out lies above the veil and fades. Dyed things stay.
static void Show(const ItemCell& cell, bool isLocked) {
  constexpr engine::Color dark{.6f, .6f, .6f}, faded{1, 1, 1, .45f}, bright;
  if (cell.icon && cell.icon->color == (isLocked ? bright : dark)) PZDark::SetImage(*cell.icon, isLocked ? 153 : 255);
  const SceneObject* tool = cell.m_DragTrans ? cell.m_DragTrans->At("Tool") : nullptr;
  engine::Picture* picture = tool ? tool->Get<engine::Picture>() : nullptr;
  if (picture && picture->color == (isLocked ? bright : faded)) picture->color = isLocked ? faded : bright;
}

void PavoLockableStateControl::UpdateState() {
  if (!m_IsInited) return;
  m_LabelState = GetLabelState();
  const std::pair<const Ref<SceneObject>&, LabelState> labels[] = {{m_GetFreeLabel, LabelState::GetFree},
                                                                   {m_LockLabel, LabelState::Lock},
                                                                   {m_PriceLabel, LabelState::Price},
                                                                   {m_LevelLabel, LabelState::Level}};
  for (const auto& [label, state] : labels)
    if (label) label->SetActive(state == m_LabelState);
  if (veil) veil->SetActive(IsLocked());
  if (const auto* cell = Object().FindAbove<ItemCell>()) Show(*cell, IsLocked());
  SetState(m_LabelState);
}

void PavoLockableStateControl::TryUnlock() {
  const Ref<PavoAdsControl>& ads = mainController->adsControl;
  if (!ads || ads->IsRVRequesting()) return;
  Log("TryUnlock m_LabelState is : {}", engine::NameOf(m_LabelState));
  if (m_LabelState == LabelState::GetFree) {
    ads->RequesetRV(*this);
  } else if (m_StateData.lockType == PavoLockType::RV) {
    const engine::Machine& machine = GetWorld().machine;
    if (machine.device) machine.device->ShowToast(PlayerText(machine, "txt_ad_none"));
  }
}

void PavoLockableStateControl::OnRvReleased() {
  if (!m_StateModel) return;
  m_StateModel->TempUnlockItem(m_StateData.itemId);
  UpdateState();
  if (onTempUnlocked) onTempUnlocked();
}

bool PavoLockableStateControl::Purchase() {
  if (!m_StateModel || m_LabelState != LabelState::Price) return false;
  m_StateModel->PurchaseItem(m_StateData.itemId);
  UpdateState();
  return true;
}

}  // namespace studio
