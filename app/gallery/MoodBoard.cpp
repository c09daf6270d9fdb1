#include "app/gallery/MoodBoard.h"

#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "framework/util/Collections.h"
#include "studio/ui/GuideHand.h"

namespace app {

using namespace engine;
using studio::ItemCell;
using studio::PavoGestureType;

namespace {

// What was bought or unlocked in this run.
class Owned : public studio::IPavoLockStateModel {
 public:
  void TempUnlockItem(const std::string& id) override { unlocked_.insert(id); }
  bool IsTempUnlocked(const std::string& id) const override { return unlocked_.contains(id); }
  void ClearTempUnlockFlags() override { unlocked_.clear(); }
  void PurchaseItem(const std::string& id) override { bought_.insert(id); }
  bool IsItemPurchased(const std::string& id) const override { return bought_.contains(id); }

 private:
  std::set<std::string> unlocked_, bought_;
};

// Of each seven one costs coins, one a video, and one the player has no level for.
studio::PavoLockableItemData LockOf(const std::string& id, int place) {
  using enum studio::PavoLockType;
  if (place % 7 == 3) return {.itemId = id, .price = 45 + place * 15};
  if (place % 7 == 5) return {.itemId = id, .lockType = RV};
  if (place % 14 == 6) return {.itemId = id, .level = 2 + place / 14, .lockType = Level};
  return {.itemId = id};
}

// "role/shoes/common/icons/shoes_004_002" is "Shoes 4".
std::string NameOf(const std::string& path) {
  const std::string name = path.substr(path.rfind('/') + 1);
  const std::size_t number = name.find('_');
  return framework::ToTitle(name.substr(0, number)) + " " + std::to_string(std::atoi(name.c_str() + number + 1));
}

}  // namespace

// ---------------------------------------------------------------- the wardrobe

void MoodBoard::OnStart() {
  GameView::OnStart();
  owned_ = std::make_shared<Owned>();
  ShowPurse();
  tabs->Fill(shelves, [](ItemCell& tab, const Shelf& shelf) {
    tab.Object().SetName(shelf.icon.substr(shelf.icon.rfind('/') + 1));
    tab.ShowIcon(shelf.icon);
  });
  listening_.push_back(tabs->Tapped.Connect(this, [this](ItemCell& tab) { Open(shelves[tab.index]); }));
  listening_.push_back(items->Lifted.Connect(this, [this](ItemCell&) {
    audio_->PlaySound("extra/fabric_slide", false);
    if (auto* hand = studio::PZGuideDrag::Instance(GetWorld())) hand->Stop();
  }));
  listening_.push_back(items->Dropped.Connect(this, [this](ItemCell& cell, glm::vec2 screen) {
    if (!IsOnBoard(screen)) return;
    Pin(cell, screen);
    cell.JumpBack();
  }));
  auto& touch = *Object().Get<studio::PavoTouchPriorityControl>();
  const auto hear = [&](PavoGestureType type, auto act) { listening_.push_back(touch.EnableGesture(type, this, act)); };
  hear(PavoGestureType::Tap, [this](const Gesture& tap) { Choose(PinAt(tap.position)); });
  hear(PavoGestureType::Drag, [this](const Gesture& drag) { Drag(drag); });
  hear(PavoGestureType::Pinch, [this](const Gesture& pinch) { Resize(pinch); });
  hear(PavoGestureType::Twist, [this](const Gesture& twist) { Resize(twist); });
  touch.SetGesturePriorities(PavoGestureType::Pinch, {PavoGestureType::Drag});
  touch.SetGesturePriorities(PavoGestureType::Twist, {PavoGestureType::Drag});

  tabs->Choose(tabs->Cells().front());
  Open(shelves.front());
  StartRoutine(Explain());
}

void MoodBoard::Open(const Shelf& shelf) {
  garments_.clear();
  for (const std::string& folder : shelf.folders)
    for (const std::string& file : GetWorld().assets->List(folder, ".png")) {
      const int place = static_cast<int>(garments_.size());
      if (place < most) garments_.push_back({NameOf(file), file, LockOf(file, place)});
    }
  if (items->Cells().empty()) return Fill();
  items->LoadItemList([this] { Fill(); });
}

void MoodBoard::Fill() {
  items->Fill(garments_, [this](ItemCell& cell, const Garment& garment) {
    cell.Object().SetName(garment.path.substr(garment.path.rfind('/') + 1));
    cell.ShowIcon(garment.path);
    cell.lock->InitState(garment.lock, owned_);
  });
}

void MoodBoard::TurnWardrobe() {
  wardrobe->ShowOrHide(!wardrobe->IsShowed());
}

Routine MoodBoard::Explain() {
  co_await Seconds{1.5f};
  if (!pins->Children().empty() || items->InDrag()) co_return;
  const Interface& interface = *GetWorld().interface;
  const glm::vec3 from = items->Cells().front()->icon->GetTransform().Position();
  studio::PZGuideDrag::Create(*board->Parent()).Play(from, interface.ToWorld(interface.MiddleOnScreen(*board)), false);
}

// ---------------------------------------------------------------- coins

void GalleryLock::Work() {
  if (IsLocked()) return TryUnlock();
  if (!Object().FindAbove<MoodBoard>()->Pay(m_StateData.price) || !Purchase()) return;
  OnReleased();
}

bool MoodBoard::Pay(int price) {
  audio_->PlaySound(price <= coins ? "sfx/button_item_release" : "sfx/general_click", false);
  if (price > coins) return false;
  coins -= price;
  ShowPurse();
  return true;
}

void MoodBoard::ShowPurse() {
  purse->text = fmt::format("{}", coins);
}

// ---------------------------------------------------------------- the board

bool MoodBoard::IsOnBoard(glm::vec2 screen) const {
  const auto place = GetWorld().interface->ToLocal(*board, screen);
  return place && board->GetPane()->Area().Contains(*place);
}

void MoodBoard::Pin(const ItemCell& cell, glm::vec2 screen) {
  const Garment& garment = garments_[cell.index];
  SceneObject& pinned = pin->Instantiate(pins.Get());
  pinned.SetName(garment.name);
  pinned.At("Icon")->Get<Picture>()->sprite = cell.icon->sprite;
  pinned.transform.SetPosition(GetWorld().interface->ToWorld(screen));
  pinned.transform.SetLocalScale(glm::vec3(0.8f));
  GetWorld().tweens.Scale(pinned, glm::vec3(1), 0.25f).Easing(Ease::BackOut);
  audio_->PlaySound("sfx/place_item", false);
  Choose(&pinned);
}

SceneObject* MoodBoard::PinAt(glm::vec2 screen) const {
  for (std::size_t i = pins->Children().size(); i-- > 0;) {
    SceneObject& each = *pins->Children()[i];
    const auto place = GetWorld().interface->ToLocal(each, screen);
    if (place && each.GetPane()->Area().Contains(*place)) return &each;
  }
  return nullptr;
}

void MoodBoard::Choose(SceneObject* pinned) {
  if (chosen_) chosen_->At("Frame")->SetActive(false);
  chosen_ = pinned;
  card->ShowOrHide(pinned != nullptr);
  if (!pinned) return;
  pinned->SetSiblingIndex(static_cast<int>(pins->Children().size()));
  pinned->At("Frame")->SetActive(true);
  cardIcon->sprite = pinned->At("Icon")->Get<Picture>()->sprite;
  cardName->text = pinned->Name();
}

void MoodBoard::Drag(const Gesture& gesture) {
  if (gesture.phase == GesturePhase::Started) Choose((held_ = PinAt(gesture.startPosition)).Get());
  if (!held_) return;
  const Interface& interface = *GetWorld().interface;
  held_->transform.SetPosition(held_->transform.Position() + interface.ToWorld(gesture.movement) -
                               interface.ToWorld({0, 0}));
  if (gesture.phase != GesturePhase::Ended) return;
  if (!IsOnBoard(interface.ToScreen(held_->transform.Position()))) Unpin();
  held_ = nullptr;
}

// Two fingers make it larger and turn it.
void MoodBoard::Resize(const Gesture& gesture) {
  if (SceneObject* between = PinAt(gesture.startPosition); between && gesture.phase == GesturePhase::Started)
    Choose(between);
  if (!chosen_) return;
  if (gesture.kind == GestureKind::Twist) {
    chosen_->transform.TurnLocal(gesture.delta, {0, 0, 1});
  } else {
    const float scale = chosen_->transform.LocalScale().x * (1 + gesture.delta / 300);
    chosen_->transform.SetLocalScale(glm::vec3(std::clamp(scale, 0.5f, 2.2f)));
  }
}

void MoodBoard::Unpin() {
  if (!chosen_) return;
  SceneObject& gone = *chosen_;
  Choose(nullptr);
  audio_->PlaySound("extra/fabric_slide", false);
  GetWorld().tweens.Scale(gone, glm::vec3(0), 0.2f).Easing(Ease::QuadIn).Then([&gone] { gone.Destroy(); });
}

void AddGallery(World& world) {
  world.types.Add<GalleryLock, MoodBoard>();
}

}  // namespace app
