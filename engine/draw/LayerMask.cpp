#include "engine/draw/LayerMask.h"

#include "engine/frame/World.h"

namespace engine {

void TypeOf<LayerMask>::Read(LayerMask& to, const Json& from, Reading& reading) {
  if (from.IsInteger()) {
    to.bits = static_cast<std::uint32_t>(from.AsInteger());
    return;
  }
  if (!ExpectList(from, reading)) return;
  to.bits = 0;
  for (const Json& name : from.Items()) {
    const int layer = reading.self ? reading.self->GetWorld().LayerNamed(name.AsText()) : -1;
    if (layer < 0) {
      reading.Report(name, "there is no layer \"" + name.AsText() + "\"");
    } else {
      to.bits |= 1u << layer;
    }
  }
}

}  // namespace engine
