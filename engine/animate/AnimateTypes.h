// What content and the application need to know of animation: its components, and how clips and controllers are loaded.
#pragma once

namespace engine {

class Assets;
class ComponentTypes;

void AddAnimateTypes(ComponentTypes& types);
void AddAnimateLoaders(Assets& assets);

}  // namespace engine
