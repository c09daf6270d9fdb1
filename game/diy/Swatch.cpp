#include "game/diy/Swatch.h"

#include "engine/frame/World.h"

namespace game {

void DrawingToolContent::SetColor(int index, const engine::Color& color) {
  m_colorIndex = index;
  Object().SetName("Color_" + std::to_string(index));
  for (const auto& picture : _indicatorImages) picture->color = color;
}

void DrawingToolContent::SetSelected(bool selected) {
  if (_selectGo->IsSelfActive() == selected) return;
  _selectGo->SetActive(selected);
  GetWorld().tweens.Cancel(*_selectGo);
  _selectGo->transform.SetLocalScale(glm::vec3(1));
  if (selected)
    GetWorld().tweens.Scale(*_selectGo, glm::vec3(1.08f), 0.6f).Easing(engine::Ease::SineInOut).Repeat(
        0, engine::Loop::BackAndForth);
}

}  // namespace game
