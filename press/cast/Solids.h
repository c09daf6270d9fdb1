// Simple bodies that ornaments, props and locks of hair are made of. They come without bones and materials.
#pragma once

#include <functional>

#include "press/cast/Draft.h"

namespace press::cast {

// Round a path; the radius may depend on the way along it (0 to 1) and the angle. The texture runs around, then along.
Draft Tube(const Points& path, const std::function<float(float t, float angle)>& radius, int around);
Draft Ball(vec3 middle, vec3 radii, int around = 12);

// Hangs a body on one bone and gives it the first material.
Draft& Fasten(Draft& body, const Base& base, std::string_view bone);

}  // namespace press::cast
