// The studio's layer on the framework: what all its games share. Call AddStudio after framework::AddFramework.
#pragma once

namespace engine {
class World;
}

namespace studio {

void AddStudio(engine::World& world);  // component types and bindings

}  // namespace studio
