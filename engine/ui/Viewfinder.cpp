#include "engine/ui/Viewfinder.h"

#include <algorithm>

#include "engine/frame/World.h"
#include "engine/ui/Canvas.h"

namespace engine {

bool Viewfinder::Arrange() {
  const Pane* pane = Object().GetPane();
  if (!camera_ || !camera_->IsRunning()) camera_ = Camera::Main(GetWorld());
  if (!camera_ || !pane || pane->Size().x <= 0) return false;
  const glm::vec2 window = pane->Size();
  const float more = window.y / Canvas::height;  // units that show at the size for which the camera was placed
  const float free = window.x - covered, wide = breadth * more;
  const float zoom = std::clamp(free / wide, 0.1f, closest), half = wide * zoom / 2;
  const float place = std::max(half, std::min(window.x / 2 + focus, free - half));
  camera_->lens = {.from = 2 * focus * more / window.x,
                   .to = 2 * place / window.x - 1,
                   .zoom = zoom,
                   .rise = (1 - zoom) * (2 * below - 1)};
  return false;
}

void Viewfinder::OnDisable() {
  Arranger::OnDisable();
  if (camera_) camera_->lens = {};
}

}  // namespace engine
