// Shoes, cut from the surface around the foot. A heel is made for a foot that the pose tips on its toes.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Draft.h"

namespace press::cast {

// What a pose has to do for a pair of shoes.
struct Heel {
  float tilt = 0;  // degrees that the foot tips forward; the toes turn back as much
  float lift = 0;  // metres that the whole figure rises
};

Draft MakeShoes(const Base& base, const Sculptor& sculptor, const engine::Json& cut, Heel* heel);

}  // namespace press::cast
