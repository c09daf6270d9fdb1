#include "game/diy/board/DrawingArea.h"

#include "engine/draw/Graphics.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"

namespace game {

void DrawingArea::OnStart() {
  Object().GetOrAdd<engine::Canvas>().overrides = true;  // so that it can be drawn without what is around it
  color_ = Object().GetOrAdd<engine::Picture>().color;
}

void DrawingArea::CleanContent() const {
  while (!Object().Children().empty()) Object().Children().back()->Destroy();
  Object().Get<engine::Picture>()->color = color_;
}

std::shared_ptr<engine::Texture> DrawingArea::CaptureContent() const {
  const engine::Image tile = CaptureTile();
  engine::Image all(tile.Width() * _captureTileCount, tile.Height() * _captureTileCount);
  for (int y = 0; y < all.Height(); ++y)
    for (int x = 0; x < all.Width(); ++x) all.At(x, y) = tile.At(x % tile.Width(), y % tile.Height());
  return std::make_shared<engine::Texture>(std::move(all), engine::Texture::Options());
}

// The whole screen, as large as makes the wanted part one tile.
engine::Image DrawingArea::CaptureTile() const {
  engine::Interface& interface = *GetWorld().interface;
  const auto onScreen = [&](glm::vec2 point) {
    return interface.ToScreen(GetTransform().ToWorld(glm::vec3(point, 0)));
  };
  const glm::vec2 window = interface.Window();
  const float breadth = onScreen(_captureRect.High()).x - onScreen(_captureRect.Low()).x;
  const glm::vec2 size = glm::ceil(window * (static_cast<float>(_captureTileSize) / breadth));
  engine::RenderTexture film(static_cast<int>(size.x), static_cast<int>(size.y));
  interface.SetWindow(size);
  {
    const engine::TargetScope filming(&film);
    engine::Graphics::Get().Clear(Object().Get<engine::Picture>()->color);
    Object().Get<engine::Canvas>()->Draw(interface);
  }
  const glm::ivec2 last(film.Width() - _captureTileSize, film.Height() - _captureTileSize);
  const glm::ivec2 low = glm::clamp(glm::ivec2(glm::round(onScreen(_captureRect.Low()))), glm::ivec2(0), last);
  interface.SetWindow(window);
  return film.Pixels().Part(low.x, low.y, _captureTileSize, _captureTileSize);
}

}  // namespace game
