// The publisher's application framework. The application calls Start once with a world that has its machine and assets,
// after the layers above have added their own types and bindings; the scene "Start" does the rest.
#pragma once

namespace engine {
class World;
}

namespace framework {

void Start(engine::World& world);

// What Start does first: component types, assets and bindings. Tests that need no start call it alone.
void AddFramework(engine::World& world);

}  // namespace framework
