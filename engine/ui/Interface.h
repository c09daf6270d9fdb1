// All that is drawn flat over the scenes and answers the pointer. The application owns the one there is and makes it
// after the cameras, so that it is drawn over their pictures; it works by itself in the world's frame.
#pragma once

#include <filesystem>
#include <vector>

#include "engine/frame/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/LetterAtlas.h"

namespace engine {

class Arranger;

class Interface {
 public:
  // Without an input nothing is touched but by hand.
  Interface(World& world, std::filesystem::path fontFolder, Input* input = nullptr);
  ~Interface();
  Interface(const Interface&) = delete;

  Fonts fonts;
  LetterAtlas letters{fonts};
  EventSystem events{*this};
  Input* const input;

  glm::vec2 Window() const { return window_; }  // in pixels
  void SetWindow(glm::vec2 pixels) { window_ = pixels; }

  // The interface camera: it looks straight at the origin, where all canvases stand, so that places in the world mean
  // the same in each of them. Points on the screen are pixels from the lower left.
  glm::mat4 ViewProjection() const;
  glm::vec2 ToScreen(const glm::vec3& world) const;
  glm::vec3 ToWorld(glm::vec2 screen) const;  // at depth 0
  // In the object's own space, on the plane of its rectangle; nothing when that is seen from its edge.
  std::optional<glm::vec2> ToLocal(const glm::mat4& toWorld, glm::vec2 screen) const;
  std::optional<glm::vec2> ToLocal(const SceneObject& object, glm::vec2 screen) const;
  glm::vec2 MiddleOnScreen(const SceneObject& object) const;

  void Arrange();  // sizes and layouts at once; the frame does it before it draws
  void Draw();

  // Those that are on and drawn by themselves, from back to front.
  const std::vector<Canvas*>& Canvases();

 private:
  friend class Arranger;
  friend class Canvas;
  World& world_;
  glm::vec2 window_{1366, 768};
  std::vector<Canvas*> running_, sorted_;
  std::vector<Arranger*> arrangers_;
  Connection input_, layout_, draw_;
};

}  // namespace engine
