#include "game/foundation/HandTips.h"

#include "engine/frame/World.h"
#include "studio/core/Load.h"

namespace game {
namespace {

// Curves through all points, as Tweens::MoveAlong wants them.
std::vector<glm::vec3> Through(const std::vector<glm::vec3>& points) {
  std::vector<glm::vec3> curves{points.front()};
  const std::size_t last = points.size() - 1;
  for (std::size_t i = 0; i < last; ++i) {
    const glm::vec3 from = points[i], to = points[i + 1];
    curves.push_back(from + (to - points[i == 0 ? 0 : i - 1]) / 6.f);
    curves.push_back(to - (points[std::min(i + 2, last)] - from) / 6.f);
    curves.push_back(to);
  }
  return curves;
}

}  // namespace

// ---------------------------------------------------------------- the one that points

GameHandTipManage* GameHandTipManage::Instance(const World& world) {
  return world.Find<GameHandTipManage>(engine::Search::All);
}

GameHandTipManage& GameHandTipManage::Create(World& world) {
  if (GameHandTipManage* known = Instance(world)) return *known;
  return studio::PavoLoad::InstantiateOrCreate<GameHandTipManage>(world, "Prefab/HandTipManage", nullptr,
                                                                  engine::Stay::Local);
}

void GameHandTipManage::Show(SceneObject& parent) {
  const engine::Pane& pane = *parent.GetPane();
  const glm::vec2 middle = pane.Size() * (0.5f - pane.Pivot());
  Show(parent, parent.transform.ToWorld({middle, 0}), 0);
}

void GameHandTipManage::Show(SceneObject& parent, glm::vec3 position, float angle) {
  Object().SetParent(&parent, engine::Stay::Local);
  GetTransform().SetPosition(position);
  GetTransform().SetLocalScale(glm::vec3(1));
  GetTransform().SetLocalEuler({0, 0, angle});
  Object().SetActive(true);
}

// ---------------------------------------------------------------- the one that moves

void PavoHandTipView::AddListeners() {
  GetTransform().SetLocalScale(glm::vec3(0));
  if (!moveParentObj) moveParentObj = Object();
  shows_ = handTipShowSignal->Connect(this, &PavoHandTipView::Show);
  hides_ = handTipHideSignal->Connect(this, &PavoHandTipView::Hide);
}

void PavoHandTipView::Show(int index, bool local, const std::vector<glm::vec3>& points) {
  if (points.empty() || index != selfIndex || run_.IsRunning()) return;
  std::vector<glm::vec3> way = points;
  const SceneObject* ground = moveParentObj->Parent();
  if (local && ground)
    for (glm::vec3& point : way) point = ground->transform.ToWorld(point);
  GetTransform().SetLocalScale(glm::vec3(1));
  if (circleTipTrans) circleTipTrans->transform.SetPosition(way.back());
  if (arrawTrans) {
    const glm::vec3 up = way.front() - way.back();
    arrawTrans->transform.SetPosition(way.front());
    arrawTrans->transform.SetEuler({0, 0, glm::degrees(std::atan2(-up.x, up.y))});
  }
  run_ = StartRoutine(Play(std::move(way)));
}

void PavoHandTipView::Hide(int index) {
  if (index != selfIndex) return;
  run_.Stop();
  GetWorld().tweens.Cancel(*moveParentObj);
  GetTransform().SetLocalScale(glm::vec3(0));
}

Routine PavoHandTipView::Play(std::vector<glm::vec3> points) {
  for (int round = 0; round < moveNum; ++round) {
    moveParentObj->transform.SetPosition(points.front());
    if (playHandAnimFirst) co_await Press();
    if (points.size() < 2) continue;
    if (points.size() < 4) {
      GetWorld().tweens.Move(*moveParentObj, points.back(), timeDuration);
    } else {
      GetWorld().tweens.MoveAlong(*moveParentObj, Through(points), timeDuration);
    }
    co_await engine::Seconds{timeDuration};
  }
  GetTransform().SetLocalScale(glm::vec3(0));
  if (moveNum > 0) handTipFinishSignal->Dispatch(selfIndex);
}

Routine PavoHandTipView::Press() {
  for (const auto& sprite : animSprites) {
    targetHandImage->sprite = sprite;
    targetHandImage->FitToSprite();
    co_await engine::Seconds{changeHandTipSpriteDuration};
  }
}

}  // namespace game
