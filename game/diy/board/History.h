// All that a player does on paper is a list of marks. Taking one back is drawing one fewer.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/diy/garment/Stroke.h"

namespace game {

// What runs down from a wet stroke.
struct PaintLine {
  glm::vec3 from{0};
  float length = 0, startWidth = 0, endWidth = 0;
  float speed = 1;  // share of the way left, a second
  float grown = 0;  // share of the way
};

struct DrawingMark {
  enum class Kind { Line, Stitches, Stamp, Ground, Area };
  Kind kind = Kind::Line;
  engine::Color color;
  float size = 10;  // width of a line, breadth of a stamp
  std::shared_ptr<engine::Sprite> sprite = nullptr;
  float angle = 0;  // of a stamp, in degrees to the left
  int area = 0;     // of the picture, that is coloured
  Stroke stroke{};
  std::vector<PaintLine> drips{};
  bool continues = false;  // the mark before it: they come and go together
  float shown = 0;         // share of the colour that has soaked into an area
  int number = 0;          // no two marks ever have the same

  bool IsStill() const;
  void Advance(float seconds);
};
ENUM_NAMES(DrawingMark::Kind, Line, Stitches, Stamp, Ground, Area)

class DrawingHistory {
 public:
  void Add(DrawingMark mark);  // what was taken back is gone for good
  DrawingMark& Newest();       // about to be changed
  bool Undo();
  bool Redo();
  void Clean();
  bool CanUndo() const { return _activeCount > 0; }
  bool CanRedo() const { return _activeCount < _elements.size(); }

  std::span<DrawingMark> Active() { return std::span(_elements).first(_activeCount); }  // the newest last
  int Version() const { return version_; }                                              // of all of it

 private:
  std::vector<DrawingMark> _elements;
  std::size_t _activeCount = 0;
  int version_ = 0, next_ = 0;
};

}  // namespace game
