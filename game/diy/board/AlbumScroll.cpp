#include "game/diy/board/AlbumScroll.h"

#include <SDL_keycode.h>

#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"

namespace game {

using studio::ItemCell;

void AlbumScroll::Show(const std::vector<ItemCell::MakeIcon>& pages, int first) {
  gridLayout->Fill(pages, [](ItemCell& cell, const ItemCell::MakeIcon& picture) {
    cell.Object().SetName("Page_" + std::to_string(cell.index + 1));
    cell.ShowIcon(picture);
  });
  pointersGridLayout->Fill(
      pages, [](ItemCell& cell, const auto&) { cell.Object().SetName("Pointer_" + std::to_string(cell.index + 1)); });
  taps_ = gridLayout->Tapped.Connect(this, [this](ItemCell& cell) { Opened(cell.index); });
  dots_ = pointersGridLayout->Tapped.Connect(this, [this](ItemCell& cell) { GoToCurrentCharacter(cell.index); });
  GetWorld().interface->Arrange();
  GoToCurrentCharacter(first);
  Move(WayTo(first));
}

void AlbumScroll::Turn(int pages) {
  const int page = current_ + pages;
  GoToCurrentCharacter(loop ? (page + Count()) % Count() : std::clamp(page, 0, Count() - 1));
}

void AlbumScroll::GoToCurrentCharacter(int page) {
  current_ = page;
  isLerping = true;
  scrollRect->StopMovement();
  currentCharacterText->text = fmt::format("{}/{}", page + 1, Count());
  pointersGridLayout->Choose(pointersGridLayout->Cells()[static_cast<std::size_t>(page)]);
  const auto enable = [](engine::CanvasGroup& button, bool isEnabled) {
    button.interactable = isEnabled;
    button.alpha = isEnabled ? 1 : .5f;
  };
  enable(*previousButton, page > 0);
  enable(*nextButton, page + 1 < Count());
}

float AlbumScroll::WayTo(int page) const {
  const SceneObject& window = *scrollRect->content->Parent();
  const SceneObject& card = *gridLayout->content->Children()[static_cast<std::size_t>(page)];
  const glm::vec3 middle = card.transform.ToWorld(glm::vec3(card.GetPane()->Area().Center(), 0));
  return window.GetPane()->Area().Center().x - window.transform.ToLocal(middle).x;
}

// A quick swipe turns one page, a slow one ends at the nearest.
void AlbumScroll::Settle() {
  constexpr float quick = 350;
  const float speed = scrollRect->Velocity().x;
  if (std::abs(speed) > quick) return Turn(speed < 0 ? 1 : -1);
  int nearest = 0;
  for (int page = 1; page < Count(); ++page)
    if (std::abs(WayTo(page)) < std::abs(WayTo(nearest))) nearest = page;
  GoToCurrentCharacter(nearest);
}

void AlbumScroll::OnUpdate(float) {
  if (Count() == 0) return;
  const bool isDragged = scrollRect->IsDragged();
  if (std::exchange(wasDragged_, isDragged) && !isDragged) Settle();
  if (isDragged) isLerping = false;
  if (const auto& input = GetWorld().machine.input) {
    if (input->IsPressed(SDLK_RIGHT)) Next();
    if (input->IsPressed(SDLK_LEFT)) Previous();
  }
  if (!isLerping) return;
  constexpr float near = .5f;
  const float way = WayTo(current_), share = std::min(1.f, lerpSpeed * GetWorld().clock.SmoothDelta());
  isLerping = std::abs(way) > near;
  Move(isLerping ? way * share : way);
}

void AlbumScroll::Move(float way) const {
  engine::Transform& pages = scrollRect->content->transform;
  pages.SetLocalPosition(pages.LocalPosition() + glm::vec3(way, 0, 0));
}

}  // namespace game
