#pragma once

namespace engine {

class ComponentTypes;

// Every component of the interface that content may name.
void AddUiTypes(ComponentTypes& types);

}  // namespace engine
