#include "engine/object/ComponentTypes.h"

#include <fmt/format.h>

#include "engine/frame/World.h"

namespace engine {

const ComponentType* ComponentTypes::Find(const std::string& name) const {
  const auto found = names_.find(name);
  return found == names_.end() ? nullptr : &types_.at(found->second);
}

const ComponentType* ComponentTypes::Of(const Component& component) const {
  const auto found = types_.find(std::type_index(typeid(component)));
  return found == types_.end() ? nullptr : &found->second;
}

void Calls::operator()() const {
  for (const Call& call : std::vector(calls_))  // what is called may destroy the owner of this list
    if (Component* on = call.on.Get()) call.operation->run(*on);
}

void TypeOf<Calls>::Read(Calls& to, const Json& from, Reading& reading) {
  to.calls_.clear();
  const std::vector<Json> texts = from.IsList() ? from.Items() : std::vector{from};
  for (const Json& text : texts) {
    const std::size_t colon = text.AsText().rfind(':');
    if (!text.IsText() || colon == std::string::npos) {
      reading.Report(text, "expected \"path:Operation\"");
      continue;
    }
    const std::string path = text.AsText().substr(0, colon), name = text.AsText().substr(colon + 1);
    LinkObject(Json(path), reading, [&to, &reading, name, path, line = text.Line()](SceneObject& object) {
      for (const auto& component : object.Components())
        if (const ComponentType* type = object.GetWorld().types.Of(*component))
          for (const Operation& operation : type->operations)
            if (operation.name == name) {
              to.calls_.push_back({component.get(), &operation});
              return true;
            }
      reading.problems.push_back({line, fmt::format("the object \"{}\" has no operation \"{}\"", path, name)});
      return true;
    });
    reading.links.back().line = text.Line();
  }
}

void TypeOf<Calls>::Redirect(Calls& value, const CopyMap& copies) {
  for (Calls::Call& call : value.calls_) TypeOf<Ref<Component>>::Redirect(call.on, copies);
}

void LinkObject(const Json& from, Reading& reading, std::function<bool(SceneObject&)> accept) {
  if (from.IsText()) {
    reading.links.push_back({from.Line(), from.AsText(), reading.self, std::move(accept)});
  } else {
    reading.Report(from, "expected the path of an object");
  }
}

}  // namespace engine
