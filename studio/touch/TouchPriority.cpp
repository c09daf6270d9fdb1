#include "studio/touch/TouchPriority.h"

#include "engine/frame/World.h"
#include "engine/ui/Interface.h"

namespace studio {
namespace {

constexpr PavoGestureType types[] = {
    PavoGestureType::Tap,        PavoGestureType::Drag,          PavoGestureType::Swipe,
    PavoGestureType::Pinch,      PavoGestureType::TwoFingerDrag, PavoGestureType::Twist,
    PavoGestureType::FingerDown, PavoGestureType::FingerUp};  // as GestureKind has them

constexpr unsigned Bit(PavoGestureType type) {
  return static_cast<unsigned>(type);
}

}  // namespace

void PavoTouchPriorityControl::AddListeners() {
  GameView::AddListeners();
  for (std::size_t kind = 0; kind < std::size(types); ++kind)
    signalled_.push_back(signals_->Of(static_cast<GestureKind>(kind)).Connect(this, [this](const Gesture& gesture) {
      OnGesture(gesture);
    }));
}

PavoTouchPriorityControl::Kind* PavoTouchPriorityControl::Find(PavoGestureType type) {
  const auto found = kinds_.find(type);
  return found != kinds_.end() && found->second.OnGesture.HasListeners() ? &found->second : nullptr;
}

PavoTouchPriorityControl::Kind& PavoTouchPriorityControl::Begin(PavoGestureType type) {
  assert(std::ranges::find(types, type) != std::end(types) && "a single kind of gesture");
  if (!Find(type)) kinds_[type] = Kind();
  return kinds_[type];
}

void PavoTouchPriorityControl::SetGesturePriorities(PavoGestureType type, std::vector<PavoGestureType> lower) {
  Kind* kind = Find(type);
  if (!kind) return;
  for (const PavoGestureType low : lower)
    if (Kind* below = Find(low)) below->HighPriorityGestureTypes |= Bit(type);
  kind->LowPriorityGestureTypes = std::move(lower);
}

bool PavoTouchPriorityControl::IsGestureProcessing(PavoGestureType type) const {
  return (processing_ & Bit(type)) != 0;
}

void PavoTouchPriorityControl::OnGesture(const Gesture& gesture) {
  const PavoGestureType type = types[static_cast<std::size_t>(gesture.kind)];
  const bool begins = gesture.phase == GesturePhase::Started, ends = gesture.phase == GesturePhase::Ended;
  const bool isAtOnce = gesture.phase == GesturePhase::None;
  Kind* kind = Find(type);
  if (kind && begins) active_ |= Bit(type);
  if (kind && (begins || isAtOnce) && !ShouldIgnoreGesture(type, gesture.startPosition)) StartGestureProcess(type);
  if (kind && IsGestureProcessing(type)) {
    kind->last = gesture;
    kind->OnGesture(gesture);
  }
  if (isAtOnce || ends) processing_ &= ~Bit(type);
  if (ends) active_ &= ~Bit(type);
}

bool PavoTouchPriorityControl::ShouldIgnoreGesture(PavoGestureType type, glm::vec2 position) const {
  const auto own = layers_.find(type);
  const engine::LayerMask layers = own == layers_.end() ? engine::touchable : own->second;
  return std::ranges::any_of(GetWorld().interface->events.HitsAt(position),
                             [&](const auto& hit) { return layers.Has(hit.layer); });
}

bool PavoTouchPriorityControl::StartGestureProcess(PavoGestureType type) {
  if (Find(type)->HighPriorityGestureTypes & active_) return false;
  processing_ |= Bit(type);
  CancelLower(type);
  return true;
}

// Those below the lower ones as well, whether or not the ones between them are under way.
void PavoTouchPriorityControl::CancelLower(PavoGestureType type) {
  Kind* kind = Find(type);
  if (!kind) return;
  for (const PavoGestureType low : std::vector(kind->LowPriorityGestureTypes)) {
    const bool wasProcessing = IsGestureProcessing(low);
    processing_ &= ~Bit(low);
    Kind* cancelled = wasProcessing ? Find(low) : nullptr;
    if (cancelled && cancelled->last.phase != GesturePhase::None) {
      Gesture end = cancelled->last;  // it ends where it was last seen
      end.phase = GesturePhase::Ended;
      end.movement = {};
      end.delta = 0;
      cancelled->OnGesture(end);
    }
    CancelLower(low);
  }
}

// ---------------------------------------------------------------- two fingers

void PavoTouchPriorityControl::OnUpdate(float) {
  bool wanted = false;
  for (const PavoGestureType type : types)
    wanted |= (Bit(type) & Bit(PavoGestureType::All_MultiTouch)) != 0 && Find(type) != nullptr;
  FeelTwoFingers(wanted && IsOriginMultiTouchRecorded);
}

void PavoTouchPriorityControl::FeelTwoFingers(bool wanted) {
  const auto& input = GetWorld().machine.input;
  if (!input || wanted == multiTouchBefore_.has_value()) return;
  if (wanted) {
    multiTouchBefore_ = std::exchange(input->multiTouch, true);
  } else {
    input->multiTouch = *std::exchange(multiTouchBefore_, std::nullopt);
  }
}

}  // namespace studio
