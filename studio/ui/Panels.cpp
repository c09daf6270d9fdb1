#include "studio/ui/Panels.h"

#include "engine/device/Device.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UiTweens.h"

namespace studio {

// ---------------------------------------------------------------- the safe area

engine::Rect SafeAreaBinding::SafeArea(const World& world) {
  const engine::Margins off = world.machine.device->SafeMargins();
  return engine::Rect::Between({off.left, off.bottom}, world.interface->Window() - glm::vec2(off.right, off.top));
}

bool SafeAreaBinding::IsSafeAreaInserts(const World& world) {
  return SafeArea(world) != engine::Rect::Between({0, 0}, world.interface->Window());
}

engine::Pane* SafeAreaFitter::Panel() const {
  return _panel ? _panel->GetPane() : Object().GetPane();
}

void SafeAreaFitter::OnStart() {
  Refresh(RefreshMode::OnStart);
  if (_refreshMode == RefreshMode::AfterStart) StartRoutine(RefreshLater());
}

Routine SafeAreaFitter::RefreshLater() {
  co_await engine::EndOfFrame{};
  Refresh(RefreshMode::AfterStart);
}

void SafeAreaFitter::OnUpdate(float) {
  Refresh(RefreshIsContinuous() ? _refreshMode : RefreshMode::OnUpdateOnce);
}

void SafeAreaFitter::Refresh(RefreshMode moment) {
  engine::Pane* panel = Panel();
  if (moment != _refreshMode || !panel || (_alreadyRefreshed && !RefreshIsContinuous())) return;
  const glm::vec2 screen = GetWorld().interface->Window();
  const engine::Rect inPixels = SafeAreaBinding::SafeArea(GetWorld());
  const engine::Rect safe = engine::Rect::Between(inPixels.Low() / screen, inPixels.High() / screen);
  if (_alreadyRefreshed && safe == _lastSafeArea && _fitMode == _lastFitMode) return;
  if (!std::exchange(_alreadyRefreshed, true)) {
    _originalAnchorMin = panel->AnchorMin();
    _originalAnchorMax = panel->AnchorMax();
  }
  _lastSafeArea = safe;
  _lastFitMode = _fitMode;
  panel->SetAnchors({MatchFitMode(Left) ? safe.Low().x : _originalAnchorMin.x,
                     MatchFitMode(Bottom) ? safe.Low().y : _originalAnchorMin.y},
                    {MatchFitMode(Right) ? safe.High().x : _originalAnchorMax.x,
                     MatchFitMode(Top) ? safe.High().y : _originalAnchorMax.y});
}

Routine SafeAreaChildAntiFitter::Follow() {
  const auto* fitter = Object().FindAbove<SafeAreaFitter>();
  const engine::Pane* own = Object().GetPane();
  if (!fitter || !fitter->Panel() || !own) co_return;
  const Ref<const SafeAreaFitter> parent(*fitter);
  const glm::vec2 min = own->AnchorMin(), max = own->AnchorMax();
  do {
    if (parent->AlreadyRefreshed()) AntiFit(*parent, min, max);
    co_await engine::EndOfFrame{};
  } while (parent && parent->RefreshIsContinuous());
}

void SafeAreaChildAntiFitter::AntiFit(const SafeAreaFitter& fitter, glm::vec2 originalMin,
                                      glm::vec2 originalMax) const {
  const glm::vec2 low = fitter.Panel()->AnchorMin(), high = fitter.Panel()->AnchorMax();
  const glm::vec2 size = glm::max(high - low, glm::vec2(0.001f));
  const glm::vec2 edgeLow = -low / size, edgeHigh = (1.f - low) / size;
  const auto leaves = [&](int side) { return (_antiFitMode & side) != 0 && fitter.MatchFitMode(side); };
  Object().GetPane()->SetAnchors({leaves(SafeAreaFitter::Left) ? edgeLow.x : originalMin.x,
                                  leaves(SafeAreaFitter::Bottom) ? edgeLow.y : originalMin.y},
                                 {leaves(SafeAreaFitter::Right) ? edgeHigh.x : originalMax.x,
                                  leaves(SafeAreaFitter::Top) ? edgeHigh.y : originalMax.y});
}

void PZGridExtensions::SetInfo(engine::GridLayout& grid, const GridInfo& info) {
  grid.padding = info.padding;
  grid.cell = info.cellSize;
  grid.spacing = info.spacing;
}

void PavoUIAnchor::OnUpdate(float) {
  engine::Pane* pane = Object().GetPane();
  if (!pane || std::exchange(seen_, anchorPos) == anchorPos) return;
  const int place = static_cast<int>(anchorPos) - 1;
  const glm::vec2 at(static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2);
  pane->SetAnchors(at, at);
  pane->SetSizeDelta({0, 0});
  Object().SetName("Anchor_" + engine::NameOf(anchorPos));
}

// ---------------------------------------------------------------- frames

void PavoUIBgTile9ScaleView::OnUpdate(float) {
  const glm::vec2 size = Object().AddPane().Size();
  if (ImgCorner && std::exchange(totalSize, size) != size) DrawBg();
}

void PavoUIBgTile9ScaleView::DrawBg() {
  if (auto* own = Object().Get<engine::Picture>()) own->SetEnabled(false);
  while (!Object().Children().empty()) Object().Children().back()->Destroy();
  const glm::vec2 corner = ImgCorner->size, inner = totalSize - 2.f * corner, away = (totalSize - corner) / 2.f;
  constexpr float overlap = 2;  // so that no seam shows
  for (const float y : {1.f, -1.f})
    for (const float x : {-1.f, 1.f}) AddPart(ImgCorner, away * glm::vec2(x, y), corner, {-x, y});
  for (const float side : {1.f, -1.f}) {
    if (inner.x > 0) AddPart(ImgHorizontal, {0, side * away.y}, {inner.x + overlap, corner.y}, {1, side});
    if (inner.y > 0) AddPart(ImgVertical, {-side * away.x, 0}, {corner.x, inner.y + overlap}, {side, 1});
  }
  if (ImgCenter && inner.x > 0 && inner.y > 0) AddPart(ImgCenter, {0, 0}, inner + overlap, {1, 1});
}

void PavoUIBgTile9ScaleView::AddPart(const std::shared_ptr<engine::Sprite>& sprite, glm::vec2 place, glm::vec2 size,
                                     glm::vec2 mirror) {
  SceneObject& part = Object().AddChild("Part");
  part.AddPane().SetSize(size);
  part.transform.SetLocalPosition(glm::vec3(place + Object().GetPane()->Area().Center(), 0));
  part.transform.SetLocalScale(glm::vec3(mirror, 1));
  auto& picture = part.Add<engine::Picture>();
  picture.sprite = sprite;
  picture.kind = engine::PictureKind::Tiled;
  picture.catchesPointer = false;
}

// ---------------------------------------------------------------- bars

void PavoUIProgressView::OnRegister() {
  GameView::OnRegister();
  Reset();
}

void PavoUIProgressView::Reset() {
  crt_pro = 0;
  OnCallUpdate(0);
}

void PavoUIProgressView::SetValue(float value, bool isAnimation) {
  value = std::clamp(value, 0.f, 1.f);
  if (std::exchange(crt_pro, value) == value || !progressBar) return;
  auto& tweens = GetWorld().tweens;
  tweens.Cancel(progressBar->Object());
  if (!isAnimation) return OnCallUpdate(value);
  const float seconds = std::clamp((value - progressBar->fill) * 5, 0.3f, 1.f);
  tweens.Change<float>(progressBar->Object(), progressBar->fill, value, seconds,
                       [this](float share) { OnCallUpdate(share); });
  if (!imgEffect) return;
  tweens.Cancel(imgEffect->Object());
  imgEffect->color = imgEffect->color.WithAlpha(0);
  Fade(*imgEffect, 1, seconds / 2).Repeat(2, engine::Loop::BackAndForth);
}

void PavoUIProgressView::OnCallUpdate(float value) {
  if (!progressBar) return;
  progressBar->fill = value;
  if (!light) return;
  const glm::vec2 size = progressBar->Object().GetPane()->Size();
  const float length = isUseHorizontal ? size.x : size.y, end = 15 / std::max(length, 1.f);
  glm::vec3 place = light->transform.LocalPosition();
  place[isUseHorizontal ? 0 : 1] = (value - 0.5f) * length + (isUseHorizontal ? -5.f : 5.f);
  light->transform.SetLocalPosition(place);
  light->SetActive(end < value && value < 1 - end);  // near the ends it would stand out
}

void CircularProgressBar::OnUpdate(float seconds) {
  if (!progressBarFront) return;
  float& fill = progressBarFront->fill;
  if ((fill <= 0 && fillDirection > 0) || (fill >= 1 && fillDirection < 0)) {
    progressBarFront->clockwise = !progressBarFront->clockwise;
    fillDirection = -fillDirection;
  } else {
    fill = std::clamp(fill - seconds * speed * static_cast<float>(fillDirection), 0.f, 1.f);
  }
}

}  // namespace studio
