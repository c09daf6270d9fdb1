// Jewellery, glasses, what people carry, and the form on which clothes are shown without anybody in them.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Hair.h"

namespace press::cast {

Draft MakeExtra(const Base& base, const Sculptor& sculptor, const Skull& skull, const engine::Json& recipe);

}  // namespace press::cast
