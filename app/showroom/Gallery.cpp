/*
 * Copies one lane until there are count of them and sends a runner along each with an easing of
 * its own, so that the curves can be compared side by side. Label and Run both find a lane's
 * easing from first_ plus its index; change one and the names no longer match the movements.
 */
#include "app/showroom/Gallery.h"

#include "engine/frame/World.h"
#include "engine/ui/Text.h"

namespace app {

using namespace engine;

void Gallery::OnStart() {
  lanes_.push_back(lane);
  while (static_cast<int>(lanes_.size()) < count) lanes_.push_back(lane->Clone(lane->Parent()));
  Label();
}

void Gallery::Label() {
  const auto eases = NamesOf(Ease{});
  for (std::size_t i = 0; i < lanes_.size(); ++i)
    lanes_[i]->At("Name")->Get<Text>()->text = eases[(first_ + i) % eases.size()].name;
}

void Gallery::Run() {
  there_ = !there_;
  for (std::size_t i = 0; i < lanes_.size(); ++i) {
    SceneObject& runner = *lanes_[i]->At("Track/Runner");
    const float way = runner.Parent()->GetPane()->Size().x - runner.GetPane()->Size().x;
    GetWorld().tweens.Cancel(runner);
    GetWorld()
        .tweens.MoveAnchored(runner, {there_ ? way : 0, 0}, 1.2f)
        .Easing(static_cast<Ease>((first_ + i) % NamesOf(Ease{}).size()));
  }
}

void Gallery::Turn() {
  // With 6 lanes the next set starts 6 easings on and wraps round after the last.
  first_ = (first_ + count) % static_cast<int>(NamesOf(Ease{}).size());
  Label();
  Run();
}

}  // namespace app
