// The publisher's application framework. The application adds the layers to its world from below to above and then lets
// the start scene do the rest:
//
//   framework::AddFramework(world);  // world.assets and world.machine are there
//   world.scenes.Load("Start");
#pragma once

namespace engine {
class World;
}

namespace framework {

void AddFramework(engine::World& world);  // component types, assets and bindings

}  // namespace framework
