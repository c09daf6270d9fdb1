#include "engine/draw/Stage.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/frame/World.h"

namespace engine {

Stage::Stage(World& world, Graphics& graphics) : world_(world), graphics_(graphics), standing_("sprite") {
  world.stage = this;
  standing_.SetInt("_ZTest", 1);
  draw_ = world.steps.draw.Connect([this] { Draw(); });
}

Stage::~Stage() {
  world_.stage = nullptr;
}

void Stage::Draw() {
  const auto before = [](const Camera* a, const Camera* b) {
    return !a->target != !b->target ? a->target != nullptr : a->depth < b->depth;
  };
  std::vector<Camera*> order;
  for (Camera* camera : cameras_) order.insert(std::ranges::upper_bound(order, camera, before), camera);
  const auto first = std::ranges::find_if(order, [](const Camera* camera) { return !camera->target; });
  if (first == order.end() || (*first)->clear != ClearMode::Color || (*first)->viewport != Rect{0, 0, 1, 1})
    graphics_.Clear({0, 0, 0, 1});
  for (Camera* camera : order) World::Guard([&] { Film(*camera); });
}

void Stage::Film(Camera& camera) {
  std::vector<PictureFilter*> filters;
  for (const auto& component : camera.Object().Components())
    if (auto* filter = dynamic_cast<PictureFilter*>(component.get()); filter && component->IsRunning())
      filters.push_back(filter);

  const TargetScope scope(camera.target.get());
  if (filters.empty()) {
    FilmInto(camera, camera.viewport);
  } else {
    const glm::ivec2 size(camera.PixelSize());
    std::shared_ptr<RenderTexture> picture = graphics_.Borrow(size.x, size.y, {});
    {
      const TargetScope first(picture.get());
      FilmInto(camera, {0, 0, 1, 1});
    }
    for (PictureFilter* filter : filters) {
      const bool last = filter == filters.back();
      const auto next = last ? nullptr : graphics_.Borrow(size.x, size.y, {});
      const TargetScope into(last ? graphics_.Target() : next.get());
      if (last) graphics_.SetViewport(camera.viewport);
      filter->Apply(*picture);
      if (next) picture = next;
    }
  }
  graphics_.SetViewport({0, 0, 1, 1});
}

std::vector<Renderer*> Stage::Seen(const Camera& camera) const {
  struct Row {
    Renderer* renderer;
    float distance;
    std::size_t place;
  };
  std::vector<Row> rows;
  const glm::vec3 eye = camera.GetTransform().Position(), forward = camera.GetTransform().Forward();
  for (Renderer* renderer : renderers_)
    if (camera.layers.Has(renderer->Object().Layer()))
      rows.push_back({renderer, glm::dot(renderer->WorldBounds().Center() - eye, forward), rows.size()});
  std::ranges::sort(rows, [](const Row& a, const Row& b) {
    return std::tuple(a.renderer->order, -a.distance, a.place) < std::tuple(b.renderer->order, -b.distance, b.place);
  });
  std::vector<Renderer*> seen;
  for (const Row& row : rows) seen.push_back(row.renderer);
  return seen;
}

void Stage::FilmInto(const Camera& camera, const Rect& viewport) {
  graphics_.SetViewport(viewport);
  if (camera.clear == ClearMode::Color) graphics_.Clear(camera.background);
  if (camera.clear == ClearMode::Depth) graphics_.ClearDepth();

  const Transform& place = camera.GetTransform();
  View view{batch_,     camera.ViewProjection(), place.Position(),   place.Right(),
            place.Up(), place.Forward(),         camera.orthographic};
  const std::vector<Renderer*> seen = Seen(camera);
  const auto flat = [&](bool behind) {
    batch_.Begin(view.viewProjection);
    for (Renderer* renderer : seen)
      if (!renderer->IsSolid() && (renderer->order < 0) == behind) renderer->Draw(view);
    batch_.End();
  };
  flat(true);
  for (Renderer* renderer : seen)
    if (renderer->IsSolid()) {
      renderer->Draw(view);
      view.flat = &standing_;
    }
  flat(false);
}

}  // namespace engine
