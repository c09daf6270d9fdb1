#pragma once

namespace engine {
class PlayScript;
class World;
}  // namespace engine

namespace studio {

void AddPeople(engine::World& world);  // what this folder has for scenes, and what it binds

// What scripts can ask about whom the scene is about: "expect worn top_001_002 yes", "expect dye haircolor_022 yes",
// "expect shape 20 100", "expect painted _LayerTex1 yes".
void AddPeopleProbes(engine::PlayScript& script, engine::World& world);

}  // namespace studio
