// On a canvas: keeps whom the main camera films where the canvas leaves room, in windows of every shape. She stays as
// far from the middle as the camera has her, moves aside for what covers the right, and becomes smaller only when she
// would not fit at all.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/ui/Layout.h"

namespace engine {

class Viewfinder final : public Arranger {
 public:
  float focus = 0;      // units from the middle to her, as the camera has her in a window of 1366 x 768
  float breadth = 400;  // units that she takes there
  float covered = 0;    // units at the right that are covered by lists
  float below = 0.25f;  // the share of what a high window shows more that lies below; floors want little
  float closest = 1;    // how much larger than the camera has her she may become, where there is room
  FIELDS(Viewfinder, focus, breadth, covered, below, closest)

  bool Arrange() override;

 private:
  void OnDisable() override;

  Ref<Camera> camera_;
};

}  // namespace engine
