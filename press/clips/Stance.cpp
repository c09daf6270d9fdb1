/*
 * Keeps the joints of the figure and does the geometry for turning and bending its bones. Place is
 * called from the parent down, as each joint is found from its parent's place and turn. The
 * helpers expect directions of length 1.
 */
#include "press/clips/Stance.h"

#include <algorithm>
#include <cmath>

namespace press {

double Stance::Get(std::string_view channel) const {
  const auto found = channels.find(channel);
  return found == channels.end() ? 0 : found->second;
}

void Stance::Place(std::string_view bone, const glm::dquat& turn) {
  const std::size_t index = body.Index(bone), parent = static_cast<std::size_t>(body.bones[index].parent);
  const glm::dvec3 offset = body.bones[index].rest - body.bones[parent].rest;
  joints[index] = {turn, joints[parent].at + joints[parent].turn * offset};
}

glm::dquat Turn(const glm::dvec3& axis, double degrees) {
  return glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
}

glm::dquat Share(const glm::dquat& turn, double share) {
  return Between({1, 0, 0, 0}, turn, share);
}

glm::dquat Between(const glm::dquat& a, const glm::dquat& b, double share) {
  return glm::slerp(a, b, share);
}

// The hinge needn't be square on the bone, since the part that runs along it is taken out, but it
// must not be parallel to it.
glm::dquat Axes(const glm::dvec3& along, const glm::dvec3& hinge) {
  const glm::dvec3 square = glm::normalize(Across(hinge, along));
  return glm::quat_cast(glm::dmat3(along, square, glm::cross(along, square)));
}

glm::dvec3 Across(const glm::dvec3& v, const glm::dvec3& direction) {
  return v - glm::dot(v, direction) * direction;
}

glm::dvec3 Bend(const glm::dvec3& direction, double distance, double a, double b, const glm::dvec3& towards) {
  // The law of cosines: with a = b = 5 over a distance of 8 the cosine is .8, so the joint lies 4
  // along and 3 out. The max below avoids the root of a negative number when the distance is too
  // long.
  const double cosine = (a * a + distance * distance - b * b) / (2 * a * distance);
  return direction * a * cosine +
         glm::normalize(Across(towards, direction)) * a * std::sqrt(std::max(0., 1 - cosine * cosine));
}

}  // namespace press
