#include "engine/animate/Puppet.h"

#include "engine/object/SceneObject.h"

namespace engine {

Puppet::String Puppet::Tie(SceneObject& root, const Target& target) {
  String string;
  if (target.property == Property::Shape) {
    for (Shapeable* shapes : root.FindAll<Shapeable>(Search::All)) string.shapes.emplace_back(shapes);
    return string;
  }
  SceneObject* object = root.At(target.name);
  if (!object) object = root.FindNamed(target.name);
  string.object = object;
  if (object && target.property == Property::Alpha) string.fades = object->Get<Fadeable>();
  return string;
}

void Puppet::Apply(SceneObject& root, const Pose& pose) {
  while (strings_.size() < pose.slots.size()) strings_.push_back(Tie(root, pose.slots[strings_.size()].target));
  for (std::size_t i = 0; i < pose.slots.size(); ++i) {
    const Pose::Slot& slot = pose.slots[i];
    const glm::vec4& value = slot.value;
    if (!slot.set) continue;
    const String& string = strings_[i];
    for (const Ref<Shapeable>& shapes : string.shapes)
      if (shapes) shapes->SetShape(slot.target.name, value.x);
    SceneObject* object = string.object.Get();
    if (!object) continue;
    switch (slot.target.property) {
      case Property::Turn:
        object->transform.SetLocalRotation(glm::quat(value.w, value.x, value.y, value.z));
        break;
      case Property::Position: object->transform.SetLocalPosition(value); break;
      case Property::Angles: object->transform.SetLocalEuler(value); break;
      case Property::Scale: object->transform.SetLocalScale(value); break;
      case Property::Alpha:
        if (string.fades) string.fades->SetAlpha(value.x);
        break;
      case Property::Shape: break;
    }
  }
}

}  // namespace engine
