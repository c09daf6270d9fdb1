/*
 * Connects canvases, arrangers and pointer events to the steps of the world's frame, and converts
 * between world and screen. The input step works the events, the layout step fits the canvases to
 * the window and repeats the arrangers until sizes settle, and the draw step paints the canvases.
 * The conversions share window_ and one orthographic view, so ToScreen() and ToWorld() undo each
 * other at depth 0.
 */
#include "engine/ui/Interface.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/Graphics.h"
#include "engine/ui/Layout.h"

namespace engine {

Interface::Interface(World& world, std::filesystem::path fontFolder, Input* input)
    : fonts(std::move(fontFolder)), input(input), world_(world) {
  world.interface = this;
  if (input) input_ = world.steps.input.Connect([this] { events.Work(*this->input); });
  layout_ = world.steps.layout.Connect([this] { Arrange(); });
  draw_ = world.steps.draw.Connect([this] { Draw(); });
}

Interface::~Interface() {
  // Arrangers that are switched off later find null and skip taking themselves off the list.
  world_.interface = nullptr;
}

const std::vector<Canvas*>& Interface::Canvases() {
  sorted_.clear();
  // Inserting behind equal orders keeps those canvases in the sequence of running_. The list is
  // rebuilt by each call, so the returned reference shows the latest one.
  for (Canvas* canvas : running_)
    if (canvas->IsRoot()) sorted_.insert(std::ranges::upper_bound(sorted_, canvas->order, {}, &Canvas::order), canvas);
  return sorted_;
}

glm::mat4 Interface::ViewProjection() const {
  constexpr float half = Canvas::height * Canvas::scale / 2, depth = 100;
  // The visible height is fixed in world units; a wider window shows more at the sides.
  const float side = half * window_.x / window_.y;
  return glm::ortho(-side, side, -half, half, -depth, depth);
}

glm::vec2 Interface::ToScreen(const glm::vec3& world) const {
  return (glm::vec2(ViewProjection() * glm::vec4(world, 1)) + 1.f) / 2.f * window_;
}

glm::vec3 Interface::ToWorld(glm::vec2 screen) const {
  return glm::vec3((screen - window_ / 2.f) * (Canvas::height * Canvas::scale / window_.y), 0);
}

std::optional<glm::vec2> Interface::ToLocal(const glm::mat4& toWorld, glm::vec2 screen) const {
  // The camera looks along z, so only x and y of the plane matter.
  const glm::mat2 plane(toWorld);
  if (std::abs(glm::determinant(plane)) < 1e-12f) return std::nullopt;
  return glm::inverse(plane) * (glm::vec2(ToWorld(screen)) - glm::vec2(toWorld[3]));
}

std::optional<glm::vec2> Interface::ToLocal(const SceneObject& object, glm::vec2 screen) const {
  return ToLocal(object.transform.Matrix(), screen);
}

glm::vec2 Interface::MiddleOnScreen(const SceneObject& object) const {
  const Pane* pane = object.GetPane();
  return ToScreen(object.transform.ToWorld(glm::vec3(pane ? pane->Area().Center() : glm::vec2(0), 0)));
}

void Interface::Arrange() {
  if (Graphics::Exists()) window_ = Graphics::Get().TargetSize();
  for (Canvas* canvas : running_) canvas->FitWindow(window_);
  // Sizes go up the tree and places down, so it may take a few rounds; those who never agree are left alone.
  constexpr int mostRounds = 8;
  bool changed = true;
  for (int round = 0; changed && round < mostRounds; ++round) {
    changed = false;
    // The |= calls each arranger even after another has reported a change; a round without changes
    // ends the loop.
    for (std::size_t i = arrangers_.size(); i-- > 0;) changed |= arrangers_[i]->Arrange();
  }
}

void Interface::Draw() {
  if (!Graphics::Exists()) return;
  // Has to come before the canvases draw, since it may throw away the pages their letters lie on.
  letters.Tidy();
  for (Canvas* canvas : Canvases()) canvas->Draw(*this);
}

}  // namespace engine
