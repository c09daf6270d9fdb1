#include "engine/frame/Tween.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Clock.h"
#include "engine/frame/World.h"
#include "engine/object/SceneObject.h"

namespace engine {
namespace {

// A chain of cubic curves, measured so that equal shares are equal distances.
class Path {
 public:
  explicit Path(std::vector<glm::vec3> points) : points_(std::move(points)) {
    assert(points_.size() >= 4 && points_.size() % 3 == 1);
    lengths_.push_back(0);
    glm::vec3 last = points_.front();
    for (std::size_t i = 1; i <= Pieces(); ++i) {
      const glm::vec3 next = Curve(static_cast<float>(i) / perCurve);
      lengths_.push_back(lengths_.back() + glm::distance(last, next));
      last = next;
    }
  }
  glm::vec3 At(float share) const {
    if (share >= 1) return points_.back();
    const float wanted = std::max(share, 0.f) * lengths_.back();
    const auto after = std::upper_bound(lengths_.begin() + 1, lengths_.end() - 1, wanted);
    const float begin = after[-1], length = *after - begin;
    const float within = length > 0 ? (wanted - begin) / length : 0;
    return Curve((static_cast<float>(after - lengths_.begin() - 1) + within) / perCurve);
  }

 private:
  static constexpr int perCurve = 32;
  std::size_t Pieces() const { return (points_.size() - 1) / 3 * perCurve; }
  glm::vec3 Curve(float at) const {
    const std::size_t curve = std::min(static_cast<std::size_t>(at), (points_.size() - 1) / 3 - 1);
    const glm::vec3* p = &points_[curve * 3];
    const float t = at - static_cast<float>(curve), u = 1 - t;
    return u * u * u * p[0] + 3 * u * u * t * p[1] + 3 * u * t * t * p[2] + t * t * t * p[3];
  }
  std::vector<glm::vec3> points_;
  std::vector<float> lengths_;
};

// An angle is read from 0 to 360, also where it was written below 0: -10 to 10 is not a way of 340 degrees.
glm::vec3 StartNear(const glm::vec3& to, glm::vec3 from) {
  for (int i = 0; i < 3; ++i)
    if (std::abs(to[i] - from[i] + 360) < std::abs(to[i] - from[i])) from[i] -= 360;
  return from;
}

}  // namespace

bool Tween::Work(float seconds) {
  if (cancelled_ || !owner_) return false;
  if (delay_ > 0) {
    delay_ -= seconds;
    if (delay_ > 0) return true;
    seconds = -delay_;
  }
  passed_ += seconds;
  const float leg = seconds_ > 0 ? passed_ / seconds_ : static_cast<float>(std::max(legs_, 1));
  const bool over = legs_ > 0 && leg >= static_cast<float>(legs_);
  const int whole = over ? legs_ - 1 : static_cast<int>(leg);
  const float share = Eased(ease_, over ? 1 : leg - static_cast<float>(whole));
  apply_(loop_ == Loop::BackAndForth && whole % 2 == 1 ? 1 - share : share);
  return !over;
}

Tween& Tweens::Run(SceneObject& owner, float seconds, std::function<void(float)> apply) {
  Tween& tween = *all_.emplace_back(std::make_unique<Tween>());
  tween.id_ = ++lastId_;
  tween.owner_ = owner;
  tween.frame_ = clock_.Frame();
  tween.seconds_ = seconds;
  tween.apply_ = std::move(apply);
  return tween;
}

Tween& Tweens::Move(SceneObject& object, glm::vec3 to, float seconds) {
  return Change<glm::vec3>(object, object.transform.Position(), to, seconds,
                           [&object](const glm::vec3& at) { object.transform.SetPosition(at); });
}
Tween& Tweens::MoveLocal(SceneObject& object, glm::vec3 to, float seconds) {
  return Change<glm::vec3>(object, object.transform.LocalPosition(), to, seconds,
                           [&object](const glm::vec3& at) { object.transform.SetLocalPosition(at); });
}
Tween& Tweens::MoveLocalAxis(SceneObject& object, int axis, float to, float seconds) {
  return Change<float>(object, object.transform.LocalPosition()[axis], to, seconds, [&object, axis](float at) {
    glm::vec3 position = object.transform.LocalPosition();  // another tween may move the other axes
    position[axis] = at;
    object.transform.SetLocalPosition(position);
  });
}
Tween& Tweens::MoveAnchored(SceneObject& object, glm::vec2 to, float seconds) {
  return Change<glm::vec2>(object, object.AddPane().AnchoredPosition(), to, seconds,
                           [&object](const glm::vec2& at) { object.AddPane().SetAnchoredPosition(at); });
}
Tween& Tweens::Scale(SceneObject& object, glm::vec3 to, float seconds) {
  return Change<glm::vec3>(object, object.transform.LocalScale(), to, seconds,
                           [&object](const glm::vec3& scale) { object.transform.SetLocalScale(scale); });
}
Tween& Tweens::Turn(SceneObject& object, glm::vec3 toEuler, float seconds) {
  return Change<glm::vec3>(object, StartNear(toEuler, object.transform.Euler()), toEuler, seconds,
                           [&object](const glm::vec3& angles) { object.transform.SetEuler(angles); });
}
Tween& Tweens::TurnLocal(SceneObject& object, glm::vec3 toEuler, float seconds) {
  return Change<glm::vec3>(object, StartNear(toEuler, object.transform.LocalEuler()), toEuler, seconds,
                           [&object](const glm::vec3& angles) { object.transform.SetLocalEuler(angles); });
}
Tween& Tweens::Resize(SceneObject& object, glm::vec2 to, float seconds) {
  return Change<glm::vec2>(object, object.AddPane().Size(), to, seconds,
                           [&object](const glm::vec2& size) { object.AddPane().SetSize(size); });
}

Tween& Tweens::MoveAlong(SceneObject& object, std::vector<glm::vec3> points, float seconds, Face face) {
  return Run(object, seconds, [&object, path = Path(std::move(points)), face](float share) {
    constexpr float ahead = 0.01f;
    object.transform.SetPosition(path.At(share));
    if (face == Face::Travel && share < 1 - ahead) object.transform.LookAt(path.At(share + ahead));
  });
}

template <class Match>
void Tweens::CancelIf(Match match) {
  for (const auto& tween : all_)
    if (match(*tween)) tween->cancelled_ = true;
}
void Tweens::Cancel(TweenId id) {
  CancelIf([=](const Tween& tween) { return tween.id_ == id; });
}
void Tweens::Cancel(const SceneObject& object) {
  CancelIf([&](const Tween& tween) { return tween.owner_ == &object; });
}
bool Tweens::IsRunning(TweenId id) const {
  return std::ranges::any_of(all_, [=](const auto& tween) { return tween->id_ == id && !tween->cancelled_; });
}
bool Tweens::IsRunning(const SceneObject& object) const {
  return std::ranges::any_of(all_, [&](const auto& tween) { return tween->owner_ == &object && !tween->cancelled_; });
}

void Tweens::Work() {
  for (std::size_t i = 0, count = all_.size(); i < count; ++i) {
    Tween& tween = *all_[i];
    if (tween.frame_ == clock_.Frame()) continue;  // moves from the next frame on, like a wait that begins now
    World::Guard([&] {
      if (tween.Work(tween.realTime_ ? clock_.RealDelta() : clock_.Delta())) return;
      const bool completed = !tween.cancelled_ && tween.owner_;
      tween.cancelled_ = true;  // over before its completion starts the next
      if (completed && tween.done_) tween.done_();
    });
  }
  if (std::ranges::none_of(all_, [](const auto& tween) { return tween->cancelled_; })) return;
  // What a tween holds may begin another while it is freed, so those that are over are taken out first.
  std::vector<std::unique_ptr<Tween>> going, gone;
  for (auto& tween : all_) (tween->cancelled_ ? gone : going).push_back(std::move(tween));
  all_ = std::move(going);
}

}  // namespace engine
