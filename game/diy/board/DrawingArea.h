// Copies what lies on a part of the screen into one picture: scraps on a table, of which a pattern is made.
#pragma once

#include "engine/draw/Texture.h"
#include "engine/ui/Picture.h"
#include "game/Fwd.h"

namespace game {

class DrawingArea : public Component {
 public:
  engine::Rect _contentRect{-292, -292, 584, 584};  // where things may lie, in its own space
  engine::Rect _captureRect{-261, -252, 522, 522};  // what is copied of it
  int _captureTileSize = 128;                       // pixels to each side
  int _captureTileCount = 1;                        // how often it repeats in each direction
  FIELDS(DrawingArea, _contentRect, _captureRect, _captureTileSize, _captureTileCount)
  OPERATIONS(DrawingArea, CleanContent)

  bool IsInDrawableArea(glm::vec2 point) const { return _contentRect.Contains(point); }
  glm::vec2 TrimInDrawableArea(glm::vec2 point) const {
    return glm::clamp(point, _contentRect.Low(), _contentRect.High());
  }
  std::shared_ptr<engine::Texture> CaptureContent() const;
  void CleanContent() const;  // all that lies there goes, and it has the colour of its start again

 protected:
  void OnStart() override;

 private:
  engine::Image CaptureTile() const;
  engine::Color color_;
};

}  // namespace game
