// The developers' own scenes. ./play --scene Showroom opens the first: one of everything that screens are made of.
#pragma once

namespace engine {
class ComponentTypes;
}

namespace app {

void AddShowroomTypes(engine::ComponentTypes& types);

}  // namespace app
