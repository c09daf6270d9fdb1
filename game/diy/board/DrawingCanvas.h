// Films the marks of a history into a picture. What no longer changes is drawn once; only what is new costs anything.
#pragma once

#include "engine/draw/Batch.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "game/diy/board/History.h"
#include "game/diy/board/LineArt.h"

namespace game {

class DrawingCanvas {
 public:
  // Its sides are as long as size, in the units of the marks. Without a picture to colour in, the paper is clear, and
  // what leaves it on one side comes in on the other.
  DrawingCanvas(DrawingHistory& history, float size, int pixels, const engine::Image* lines = nullptr);

  void Advance(float seconds);
  const std::shared_ptr<engine::RenderTexture>& Picture() const { return picture_; }  // colours times alpha
  float Size() const { return size_; }
  int AreaAt(glm::vec2 point) const { return art_ ? art_->AreaAt(point / size_) : 0; }

 private:
  void Film();
  void DrawStill(std::size_t count);
  void Draw(const DrawingMark& mark);
  void DrawAt(const DrawingMark& mark, glm::vec2 corner);
  void DrawArea(const DrawingMark& mark);
  void Fill(const engine::Texture& texture, const engine::Material& material);
  engine::Color Ground() const;

  DrawingHistory& history_;
  float size_;
  std::optional<LineArt> art_;
  std::shared_ptr<engine::Texture> ink_;
  std::map<int, std::unique_ptr<engine::Texture>> shapes_;  // of areas
  std::shared_ptr<engine::RenderTexture> picture_, still_;  // still: the first marks, without ink
  engine::Color ground_;
  std::size_t stillCount_ = 0;
  int lastStill_ = 0, filmed_ = -1;  // the number of a mark, and a version
  engine::Batch batch_;
  engine::Material paint_{"sprite"}, copy_{"sprite"};
};

}  // namespace game
