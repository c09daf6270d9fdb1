#pragma once

namespace engine {
class World;
}

namespace studio {

void AddPeople(engine::World& world);  // what this folder has for scenes, and what it binds

}  // namespace studio
