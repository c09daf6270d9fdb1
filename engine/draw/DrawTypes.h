// What drawing adds to content: its components, and the assets that they name.
#pragma once

namespace engine {

class Assets;
class ComponentTypes;

void AddDrawTypes(ComponentTypes& types);

// Textures (.png, .jpg), sprites (as art/sprites.json describes them, else a whole texture) materials (.json with
// a "shader") and meshes (.mesh). Of art in several scales the one that fits the window is taken.
void AddDrawLoaders(Assets& assets);

}  // namespace engine
