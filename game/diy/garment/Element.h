// Something that was put on the garment and can still be moved, turned, made larger and taken off: a pattern, a
// sticker, an ornament.
#pragma once

#include "game/diy/garment/Canvas.h"
#include "studio/design/Wearing.h"

namespace game {

class DIYElement : public Component {
 public:
  std::string id;
  std::shared_ptr<engine::Sprite> picture;  // stands for it while it is beside the garment
  int tiles = 1;                            // to each side
  glm::vec2 size{100};                      // of its frame, on the interface
  glm::vec2 scaleRange{.3f, 3};
  float scale = 1, angle = 0;  // degrees, to the left
  glm::vec2 place{0};          // on the screen
  bool isOn = false;           // the garment

  void MoveTo(glm::vec2 screen);
  void Reshape(float newScale, float newAngle);
  virtual bool IsAt(glm::vec2 screen) const = 0;
  virtual void TakeOff() = 0;  // for good

 protected:
  virtual bool PutOn() = 0;  // where its place, scale and angle say; false beside the garment
  virtual void Hide() = 0;
};

// Flat ones, on the canvases. A pattern of several tiles goes round the whole garment; seen from behind it is mirrored.
class DIYCanvasMeshSpriteItem : public DIYElement {
 public:
  void Init(DIYCanvasMeshPainter& painter, DIYCanvasMeshPainter::Layer layer, const studio::DIYPatternData& data,
            std::shared_ptr<engine::Sprite> sprite);
  bool IsAt(glm::vec2 screen) const override;
  void TakeOff() override;

 private:
  bool PutOn() override;
  void Hide() override;
  std::optional<DIYCanvasMeshPainter::Hit> FindPlace() const;
  bool GoesRound() const { return tiles > 1; }
  void Lay(std::size_t piece, DIYCanvas& canvas, glm::vec2 uv);

  struct Piece {
    Ref<DIYCanvas> canvas;
    Ref<SceneObject> sprite;
  };
  Ref<DIYCanvasMeshPainter> painter_;
  DIYCanvasMeshPainter::Layer layer_ = DIYCanvasMeshPainter::Layer::Decals;
  float unitsOfInterface_ = 1, tileScale_ = 1;
  std::vector<Piece> pieces_;
};

// Ornaments have a body. They sit on the cloth, and turn with it.
class DIYDecorationElement : public DIYElement {
 public:
  void Init(DIYCanvasMeshPainter& painter, const studio::DIYDecorationData& data);
  bool IsAt(glm::vec2 screen) const override;
  void TakeOff() override { Object().Destroy(); }

 private:
  bool PutOn() override;
  void Hide() override { Object().SetActive(false); }

  Ref<DIYCanvasMeshPainter> painter_;
  Ref<studio::DIYDecorationItem> item_;
};

}  // namespace game
