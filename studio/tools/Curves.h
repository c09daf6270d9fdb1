// Curves through points in space, and that of a throw.
#pragma once

#include <glm/glm.hpp>
#include <span>

namespace studio::PavoBezierPath {

// A point on the smooth curve through four or more points: at 0 it is the second of them, at 1 the last but one. Up to
// 2 it goes on as it ended.
glm::vec3 InterpPoint(std::span<const glm::vec3> pts, float t);

// How high something thrown flies at a distance of pPara; the angle is in degrees.
float ParabolicPointsByAngle(float pSpeed, float pAngle, float pPara, float pGravity);

}  // namespace studio::PavoBezierPath
