// Shoes, cut from the surface around the foot. A heel is made for a foot that the pose tips on its toes.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Draft.h"

namespace press::cast {

Draft MakeShoes(const Base& base, const Sculptor& sculptor, const engine::Json& cut);

// As she wears them: tipped on the toes, by the number "heels".
Draft OnToes(Draft shoes, const Base& base, const Sculptor& sculptor);

}  // namespace press::cast
