#include "game/diy/board/History.h"

namespace game {

// ---------------------------------------------------------------- one mark

bool DrawingMark::IsStill() const {
  return (kind != Kind::Area || shown == 1) &&
         std::ranges::all_of(drips, [](const PaintLine& drip) { return drip.grown == 1; });
}

void DrawingMark::Advance(float seconds) {
  constexpr float soaking = 4;    // a second
  constexpr float nearly = .98f;  // the last of a drip would take for ever
  shown = std::min(1.f, shown + seconds * soaking);
  for (PaintLine& drip : drips) {
    drip.grown += (1 - drip.grown) * std::min(1.f, drip.speed * seconds);
    if (drip.grown > nearly) drip.grown = 1;
  }
}

// ---------------------------------------------------------------- all of them

void DrawingHistory::Add(DrawingMark mark) {
  _elements.resize(_activeCount);
  mark.number = ++next_;
  _elements.push_back(std::move(mark));
  _activeCount = _elements.size();
  ++version_;
}

DrawingMark& DrawingHistory::Newest() {
  ++version_;
  return _elements[_activeCount - 1];
}

bool DrawingHistory::Undo() {
  if (!CanUndo()) return false;
  while (_elements[--_activeCount].continues) {
  }
  ++version_;
  return true;
}

bool DrawingHistory::Redo() {
  if (!CanRedo()) return false;
  while (++_activeCount < _elements.size() && _elements[_activeCount].continues) {
  }
  ++version_;
  return true;
}

void DrawingHistory::Clean() {
  _elements.clear();
  _activeCount = 0;
  ++version_;
}

}  // namespace game
