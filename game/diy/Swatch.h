// A colour to choose from, in lists of cloth, paint and hair. Its owner decides which one is chosen.
#pragma once

#include "engine/ui/Picture.h"
#include "game/Fwd.h"
#include "studio/core/Buttons.h"
#include "studio/core/MainController.h"

namespace game {

class DrawingToolContent : public studio::PavoUINormalButton {
 public:
  int m_colorIndex = 0;
  std::vector<Ref<engine::Picture>> _indicatorImages;
  Ref<SceneObject> _selectGo;
  FIELDS_AFTER(PavoUINormalButton, DrawingToolContent, m_colorIndex, _indicatorImages, _selectGo)

  void SetColor(int index, const engine::Color& color);  // the object is then called Color_N
  void SetSelected(bool selected);                       // a chosen one breathes
};

}  // namespace game
