#include "engine/animate/SpringBone.h"

#include <algorithm>
#include <glm/gtx/quaternion.hpp>

#include "engine/frame/World.h"

namespace engine {

namespace {

constexpr int maxSteps = 4;    // a frame; what is missed is let go
constexpr float tooFar = .5f;  // metres in a frame: she was put somewhere else

glm::vec3 AxisOf(Axis axis) {
  return {axis == Axis::X, axis == Axis::Y, axis == Axis::Z};
}

}  // namespace

void SpringCollider::Push(glm::vec3& point, float radius) const {
  const Transform& place = GetTransform();
  const float scale = place.Scale().x, reach = form.radius * scale;
  const glm::vec3 half = AxisOf(form.direction) * std::max(0.f, form.height / 2 - form.radius);
  const glm::vec3 a = place.ToWorld(form.center - half), b = place.ToWorld(form.center + half), along = b - a;
  const float share =
      glm::dot(along, along) > 0 ? glm::clamp(glm::dot(point - a, along) / glm::dot(along, along), 0.f, 1.f) : 0;
  const glm::vec3 middle = a + along * share, away = point - middle;
  const float distance = glm::length(away),
              limit = form.bound == ColliderSide::Outside ? reach + radius : reach - radius;
  const bool wrong = form.bound == ColliderSide::Outside ? distance < limit : distance > limit;
  if (wrong && distance > 1e-6f) point = middle + away * (limit / distance);
}

float SpringBone::Spread::At(float share) const {
  if (along.empty()) return value;
  const float place = share * static_cast<float>(along.size() - 1);
  const auto before = static_cast<std::size_t>(place), after = std::min(before + 1, along.size() - 1);
  return value * glm::mix(along[before], along[after], place - static_cast<float>(before));
}

void SpringBone::Restart() {
  Rest();
  links_.clear();
  due_ = length_ = 0;
  if (!root) return;
  Gather(*root, -1, 0);
  for (Link& link : links_) link.share = length_ > 0 ? link.share / length_ : 0;
  rootAt_ = root->transform.Position();
  restGravity_ = glm::inverse(root->transform.Rotation()) * settings.gravity;
}

int SpringBone::Add(SceneObject* bone, int parent, const glm::vec3& position, float length) {
  Link link{bone, parent};
  link.at = link.before = position;
  link.share = length;
  length_ = std::max(length_, length);
  links_.push_back(link);
  return static_cast<int>(links_.size()) - 1;
}

void SpringBone::Gather(SceneObject& bone, int parent, float length) {
  const Transform& place = bone.transform;
  const int index = Add(&bone, parent, place.Position(), length);
  links_.back().restPosition = place.LocalPosition();
  links_.back().restRotation = place.LocalRotation();
  links_.back().turns = bone.Children().size() <= 1;
  for (const auto& child : bone.Children())
    Gather(*child, index, length + glm::distance(place.Position(), child->transform.Position()));
  const glm::vec3 end = place.LocalPosition() * settings.endLength + settings.endOffset;
  if (!bone.Children().empty() || end == glm::vec3(0)) return;
  Add(nullptr, index, place.ToWorld(end), length + glm::length(end));
  links_.back().restPosition = end;
}

// Back to the shape in which it was made, as if nothing had swung.
void SpringBone::Rest() {
  for (Link& link : links_) {
    if (!link.bone) continue;
    Transform& place = link.bone->transform;
    if (link.parent < 0 && place.LocalRotation() != rootTurned_) link.restRotation = place.LocalRotation();
    place.SetLocalRotation(link.restRotation);
  }
}

bool SpringBone::IsFar() const {
  return settings.distantDisable && reference &&
         glm::distance(reference->transform.Position(), root->transform.Position()) > settings.distance;
}

void SpringBone::OnLateUpdate(float seconds) {
  Rest();
  if (links_.empty() || !root || IsFar()) return;
  glm::vec3 moved = root->transform.Position() - rootAt_;
  rootAt_ += moved;
  if (glm::length(moved) > tooFar) {
    for (Link& link : links_) link.at += moved, link.before += moved;
    moved = glm::vec3(0);
  }
  due_ += (settings.clock == SpringClock::Game ? seconds : GetWorld().clock.RealDelta()) * settings.rate;
  const int steps = std::min(static_cast<int>(due_), maxSteps);
  due_ -= std::floor(due_);
  links_[0].frame = root->transform.Rotation();
  for (int step = steps; step >= 0; --step) Pass(step, moved / std::max(1.f, static_cast<float>(steps)));
  rootTurned_ = root->transform.LocalRotation();
}

// One step of all links from root to tip; the last one, 0, only turns the bones.
void SpringBone::Pass(int step, const glm::vec3& moved) {
  // The shape was made hanging: only what turning adds to the weight bends it.
  const glm::vec3 pull = settings.gravity - links_[0].frame * restGravity_ + settings.force;
  const float scale = root->transform.Scale().x;
  links_[0].at = rootAt_;
  for (std::size_t i = 1; i < links_.size(); ++i) {
    Link& link = links_[i];
    const Link& parent = links_[static_cast<std::size_t>(link.parent)];
    const glm::vec3 way = parent.frame * (link.restPosition * scale), shape = parent.at + way;
    if (!parent.turns || glm::length(way) < 1e-6f) {
      link.before = link.at = shape;
      link.frame = parent.frame * link.restRotation;
      continue;
    }
    if (step > 0) {
      Swing(link, moved, pull);
      Hold(link, parent, shape);
    }
    const float length = glm::length(way), stretched = glm::distance(link.at, parent.at);
    link.at = stretched > 1e-6f ? parent.at + (link.at - parent.at) * (length / stretched) : shape;
    const glm::quat bent = glm::rotation(glm::normalize(way), glm::normalize(link.at - parent.at)) * parent.frame;
    link.frame = bent * link.restRotation;
    if (step == 0 && parent.bone) parent.bone->transform.SetRotation(bent);
  }
}

void SpringBone::Swing(Link& link, const glm::vec3& moved, const glm::vec3& pull) const {
  const glm::vec3 carried = moved * settings.inertia.At(link.share), speed = link.at - link.before;
  link.before = link.at + carried;
  link.at += speed * (1 - settings.damping.At(link.share)) + pull + carried;
}

void SpringBone::Hold(Link& link, const Link& parent, const glm::vec3& shape) const {
  const float length = glm::distance(shape, parent.at);
  link.at += (shape - link.at) * settings.elasticity.At(link.share);
  const float most = length * 2 * (1 - settings.stiffness.At(link.share)), off = glm::distance(link.at, shape);
  if (off > most) link.at = shape + (link.at - shape) * (most / off);
  for (const Ref<SpringCollider>& collider : colliders)
    if (collider && collider->IsRunning()) collider->Push(link.at, settings.radius.At(link.share));
  if (settings.freeze != FrozenAxis::None) {
    const glm::vec3 normal = parent.frame * AxisOf(static_cast<Axis>(static_cast<int>(settings.freeze) - 1));
    link.at -= normal * glm::dot(link.at - parent.at, normal);
  }
}

}  // namespace engine
