/*
 * Ties each slot of a pose to the objects or components it drives, then hands the values on at
 * each Apply. The lookup happens once per slot and is kept by index, so a later Apply needs the
 * same pose, which may have grown, or a Forget before it.
 */
#include "engine/animate/Puppet.h"

#include "engine/object/SceneObject.h"

namespace engine {

Puppet::String Puppet::Tie(SceneObject& root, const Target& target) {
  String string;
  // A shape belongs to no single object: each Shapeable in the tree is offered it by name.
  if (target.property == Property::Shape) {
    for (Shapeable* shapes : root.FindAll<Shapeable>(Search::All)) string.shapes.emplace_back(shapes);
    return string;
  }
  std::string_view name = target.name;
  string.forHeels = name.starts_with(heelTracks);
  if (string.forHeels) name.remove_prefix(heelTracks.size());
  SceneObject* object = root.At(name);
  if (!object) object = root.FindNamed(name);
  string.object = object;
  if (object && target.property == Property::Alpha) string.fades = object->Get<Fadeable>();
  return string;
}

void Puppet::Apply(SceneObject& root, const Pose& pose, float heels) {
  while (strings_.size() < pose.slots.size()) strings_.push_back(Tie(root, pose.slots[strings_.size()].target));
  for (std::size_t i = 0; i < pose.slots.size(); ++i)
    if (pose.slots[i].set) Pull(strings_[i], pose.slots[i], strings_[i].forHeels ? heels : 1);
}

void Puppet::Pull(const String& string, const Pose::Slot& slot, float weight) {
  const glm::vec4& value = slot.value;
  for (const Ref<Shapeable>& shapes : string.shapes)
    if (shapes) shapes->SetShape(slot.target.name, value.x);
  SceneObject* object = string.object.Get();
  // At 0 a heel track leaves its object alone. Between 0 and 1 only turns and positions are
  // blended; angles, scale and alpha apply in full.
  if (!object || weight <= 0) return;
  Transform& transform = object->transform;
  switch (slot.target.property) {
    case Property::Turn: {
      // The slot keeps w last, but this constructor takes it first.
      const glm::quat turn(value.w, value.x, value.y, value.z);
      transform.SetLocalRotation(weight < 1 ? glm::slerp(transform.LocalRotation(), turn, weight) : turn);
      break;
    }
    case Property::Position:
      transform.SetLocalPosition(glm::mix(transform.LocalPosition(), glm::vec3(value), weight));
      break;
    case Property::Angles:
      transform.SetLocalEuler(value);
      break;
    case Property::Scale:
      transform.SetLocalScale(value);
      break;
    case Property::Alpha:
      if (string.fades) string.fades->SetAlpha(value.x);
      break;
    case Property::Shape:
      break;
  }
}

}  // namespace engine
