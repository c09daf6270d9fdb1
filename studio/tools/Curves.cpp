#include "studio/tools/Curves.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace studio::PavoBezierPath {

glm::vec3 InterpPoint(std::span<const glm::vec3> pts, float t) {
  assert(pts.size() >= 4 && "the curve needs a point before its start and one behind its end");
  const auto segments = static_cast<int>(pts.size()) - 3;
  const float place = std::clamp(t, 0.f, 2.f) * static_cast<float>(segments);
  const int segment = std::min(static_cast<int>(place), segments - 1);
  const float u = place - static_cast<float>(segment);
  const auto p = pts.subspan(static_cast<std::size_t>(segment), 4);
  return 0.5f * ((-p[0] + 3.f * p[1] - 3.f * p[2] + p[3]) * u * u * u +
                 (2.f * p[0] - 5.f * p[1] + 4.f * p[2] - p[3]) * u * u + (-p[0] + p[2]) * u + 2.f * p[1]);
}

float ParabolicPointsByAngle(float pSpeed, float pAngle, float pPara, float pGravity) {
  if (pSpeed == 0) return 0;
  const float angle = glm::radians(pAngle);
  return std::tan(angle) * pPara - pGravity * pPara * pPara * std::cos(angle) / (2 * pSpeed * pSpeed);
}

}  // namespace studio::PavoBezierPath
