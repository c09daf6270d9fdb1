/*
 * Moves a content object within its parent's rectangle by drags, wheel, bars and leftover speed.
 * RangeOf tells how far the content may go from where it is, and the excess, the shares and the
 * bars' lengths all derive from it. While a finger drags, OnDrag places the content and
 * OnLateUpdate only measures its speed; otherwise OnLateUpdate lets it coast. After either, the
 * bars are brought up to date and Changed is raised if the shares differ. A dragged bar answers
 * through its own Changed, which OnStart ties to SetShares.
 */
#include "engine/ui/ScrollView.h"

#include <cmath>

#include "engine/ui/Interface.h"

namespace engine {
namespace {

constexpr float slowing = 0.135f;  // what is left of the speed after a second
constexpr float slowest = 4;       // units a second; below this it rests
constexpr float returnRate = 12;   // how quickly it comes back from beyond an end
constexpr float stretch = 0.55f;   // how willingly it goes there
constexpr float wheelSpeed = 700;  // that a notch adds, in units a second
constexpr float leastHandle = 32;

// The further beyond the end, the less the content follows.
float Stretched(float beyond, float size) {
  // With a window of 400, content pulled 200 beyond its end shows about 86 beyond it. The result
  // approaches the window's size but does not reach it.
  return size <= 0 ? 0 : std::copysign((1 - 1 / (std::abs(beyond) * stretch / size + 1)) * size, beyond);
}

}  // namespace

Pane* ScrollView::Window() const {
  return content && content->Parent() ? content->Parent()->GetPane() : nullptr;
}

// Both distances bring an edge of the content onto the same edge of the window. For a window from
// 0 to 400 and content from -600 to 400 they are 600 and 0, so it may go up by 600 and not down.
// When content is smaller than the window, low and high are equal: left edges meet across, upper
// edges upright.
ScrollView::Range ScrollView::RangeOf(int axis) const {
  const Pane* view = Window();
  const Pane* moved = view ? content->GetPane() : nullptr;
  if (!moved) return {0, 0};
  const Rect window = view->Area(), area = moved->Area();
  const float place = content->transform.LocalPosition()[axis], scale = content->transform.LocalScale()[axis];
  const float toLow = window.Low()[axis] - place - area.Low()[axis] * scale;
  const float toHigh = window.High()[axis] - place - area.High()[axis] * scale;
  if (toHigh <= toLow) return {toHigh, toLow};
  return axis == 0 ? Range{toLow, toLow} : Range{toHigh, toHigh};  // a short list stays at its beginning
}

glm::vec2 ScrollView::Excess() const {
  glm::vec2 excess(0);
  for (int axis = 0; axis < 2; ++axis) {
    const Range range = RangeOf(axis);
    // Zero is clamped into the range: if staying put is allowed the excess is 0, otherwise it is
    // the way to the nearer end.
    if (Moves(axis)) excess[axis] = std::clamp(0.f, range.low, range.high);
  }
  return excess;
}

void ScrollView::MoveBy(glm::vec2 way) {
  if (!content || way == glm::vec2(0)) return;
  const glm::vec3 place = content->transform.LocalPosition();
  content->transform.SetLocalPosition(place + glm::vec3(way, 0));
}

void ScrollView::Clamp() {
  MoveBy(Excess());
  StopMovement();
}

glm::vec2 ScrollView::Shares() const {
  // Content that fits keeps these values, its left and upper ends.
  glm::vec2 shares(0, 1);
  for (int axis = 0; axis < 2; ++axis)
    if (const Range range = RangeOf(axis); range.high > range.low)
      shares[axis] = std::clamp(range.high / (range.high - range.low), 0.f, 1.f);
  return shares;
}

void ScrollView::SetShares(glm::vec2 shares) {
  StopMovement();
  glm::vec2 way(0);
  for (int axis = 0; axis < 2; ++axis) {
    const Range range = RangeOf(axis);
    // The inverse of Shares: with a range of 0 to 600, a share of 0.5 moves by 300 and leaves a
    // range of -300 to 300.
    if (Moves(axis)) way[axis] = range.high - shares[axis] * (range.high - range.low);
  }
  MoveBy(way);
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  if (!Window() || !IsRunning() || finger_.value_or(event.finger) != event.finger) return;
  // The start of the touch counts, not the present position, so the way covered before the drag
  // began is not lost. It is measured in the parent's space, which stays still while the content
  // moves.
  const auto point = GetWorld().interface->ToLocal(*content->Parent(), event.start);
  if (!point) return;
  finger_ = event.finger;
  StopMovement();
  dragFrom_ = *point;
  contentFrom_ = content->transform.LocalPosition();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (finger_ != event.finger || !Window()) return;
  const auto point = GetWorld().interface->ToLocal(*content->Parent(), event.position);
  if (!point) return;
  const glm::vec2 place = content->transform.LocalPosition();
  // The place is worked out afresh from where the drag began, so the stretching below does not add
  // up from event to event.
  MoveBy((contentFrom_ + *point - dragFrom_ - place) * glm::vec2(horizontal, vertical));
  glm::vec2 excess = Excess();
  if (elastic) {
    const glm::vec2 size = Window()->Size();
    // What remains is the part to take back: 200 beyond a window of 400 goes back by 114 and keeps
    // 86.
    excess -= glm::vec2(Stretched(excess.x, size.x), Stretched(excess.y, size.y));
  }
  MoveBy(excess);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
  if (finger_ != event.finger) return;
  finger_.reset();
  // Otherwise the speed measured during the drag stays for Coast to use.
  if (!inertia) StopMovement();
}

void ScrollView::OnDisable() {
  finger_.reset();
  Clamp();
}

void ScrollView::OnWheel(float notches) {
  const float speed = notches * wheelSpeed;
  // A notch away from the player moves the content down and so shows what is higher. From rest,
  // one notch carries it roughly 350 units before it stops.
  velocity_ += vertical ? glm::vec2(0, -speed) : glm::vec2(speed, 0);
}

void ScrollView::OnStart() {
  if (barAcross) across_ = barAcross->Changed.Connect(this, [this](float share) { SetShares({share, Shares().y}); });
  if (barUp) up_ = barUp->Changed.Connect(this, [this](float share) { SetShares({Shares().x, share}); });
}

void ScrollView::OnLateUpdate(float) {
  const float seconds = GetWorld().clock.RealDelta();  // lists move on while the game is paused
  if (!content || seconds <= 0) return;
  const glm::vec2 place = content->transform.LocalPosition();
  if (finger_) {
    // Blending evens out jerky events: a frame of 1/60 second counts for a sixth. A finger that
    // rests before it lifts lets the speed fade, so the list is not flung.
    velocity_ = glm::mix(velocity_, (place - lastPlace_) / seconds, std::min(1.f, seconds * 10));
  } else {
    Coast(seconds);
  }
  lastPlace_ = content->transform.LocalPosition();
  ShowShares();
}

void ScrollView::Coast(float seconds) {
  const glm::vec2 excess = Excess();
  glm::vec2 way(0);
  for (int axis = 0; axis < 2; ++axis) {
    if (excess[axis] != 0) {
      velocity_[axis] = 0;
      const bool near = !elastic || std::abs(excess[axis]) < 0.5f;
      // The exponential covers the same way at any frame rate, about 18% in 1/60 second. It would
      // never quite arrive, hence the jump over the last half unit.
      way[axis] = near ? excess[axis] : excess[axis] * (1 - std::exp(-returnRate * seconds));
    } else if (velocity_[axis] != 0) {
      velocity_[axis] *= std::pow(slowing, seconds);
      if (std::abs(velocity_[axis]) < slowest) velocity_[axis] = 0;
      way[axis] = velocity_[axis] * seconds;
    }
  }
  MoveBy(way);
  // The step above may have crossed an end within this frame.
  if (!elastic) MoveBy(Excess());
}

void ScrollView::ShowShares() {
  if (!Window()) return;
  const glm::vec2 shares = Shares();
  for (int axis = 0; axis < 2; ++axis) {
    const Range range = RangeOf(axis);
    const float seen = Window()->Size()[axis], whole = seen + std::max(0.f, range.high - range.low);
    if (const Ref<ScrollBar>& bar = axis == 0 ? barAcross : barUp)
      bar->Show(shares[axis], whole > 0 ? seen / whole : 1);
  }
  // lastShares_ starts at -1, which no share can be, so the first call raises Changed.
  if (std::exchange(lastShares_, shares) != shares) Changed(shares);
}

// ---------------------------------------------------------------- bars

void ScrollBar::Show(float value, float part) {
  if (value_ == value && part_ == part) return;
  value_ = value;
  part_ = part;
  Pane* moved = handle ? handle->GetPane() : nullptr;
  if (!moved) return;
  const int axis = upright ? 1 : 0;
  const Rect area = Object().GetPane()->Area();
  // The handle stays long enough to grab, but no longer than the bar itself.
  const float whole = area.Size()[axis], length = std::min(whole, std::max(leastHandle, whole * part));
  glm::vec2 size = moved->Size();
  size[axis] = length;
  moved->SetSize(size);
  glm::vec3 place = handle->transform.LocalPosition();
  // A bar from 0 to 300 with a handle of 120 has 180 free; value 0.5 and a middle pivot give 90 +
  // 60 = 150.
  place[axis] = area.Low()[axis] + value * (whole - length) + moved->Pivot()[axis] * length;
  handle->transform.SetLocalPosition(place);
  handle->SetActive(part < 1);
}

void ScrollBar::OnDrag(const PointerEvent& event) {
  const Pane* moved = handle ? handle->GetPane() : nullptr;
  const auto from = GetWorld().interface->ToLocal(Object(), event.position - event.movement);
  const auto to = GetWorld().interface->ToLocal(Object(), event.position);
  if (!moved || !from || !to) return;
  const int axis = upright ? 1 : 0;
  const float free = Object().GetPane()->Size()[axis] - moved->Size()[axis];
  if (free <= 0) return;
  Show(std::clamp(value_ + (*to - *from)[axis] / free, 0.f, 1.f), part_);
  // Raised here and not in Show, so a view that updates its bar does not set off its own
  // SetShares.
  Changed(value_);
}

}  // namespace engine
