#include "game/films/Film.h"

#include "engine/frame/World.h"
#include "engine/ui/UiTweens.h"

namespace game {

using engine::Ease;

void Film::OnUpdate(float) {
  const glm::vec2 room = Object().Parent()->GetPane()->Size() / Object().GetPane()->Size();
  GetTransform().SetLocalScale(glm::vec3(std::min(room.x, room.y)));
}

// It still moves while the next one comes.
void Film::Begin(const Shot& shot) {
  engine::Tweens& tweens = GetWorld().tweens;
  const float moving = shot.seconds + fade;
  shot.show->SetActive(true);
  shot.show->GetPane()->SetAnchoredPosition(shot.from);
  shot.show->transform.SetLocalScale(glm::vec3(shot.zoomFrom));
  tweens.MoveAnchored(*shot.show, shot.to, moving).Easing(Ease::SineInOut);
  tweens.Scale(*shot.show, glm::vec3(shot.zoomTo), moving).Easing(Ease::SineInOut);
  if (!shot.far) return;
  constexpr float behind = .6f;  // of the way
  const glm::vec2 place = shot.far->GetPane()->AnchoredPosition();
  tweens.MoveAnchored(*shot.far, place - (shot.to - shot.from) * behind, moving).Easing(Ease::SineInOut);
}

Routine Film::Play() {
  for (const Shot& shot : shots) shot.show->SetActive(false);
  Ref<SceneObject> last;
  for (std::size_t i = 0; i < shots.size(); ++i) {
    const Shot shot = shots[i];
    Begin(shot);
    auto& group = shot.show->GetOrAdd<engine::CanvasGroup>();
    group.alpha = 0;
    engine::Fade(group, 1, fade);
    co_await engine::Seconds{fade};
    if (last) last->SetActive(false);
    last = shot.show;
    co_await engine::Seconds{shot.seconds - fade};
  }
}

}  // namespace game
