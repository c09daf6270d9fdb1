#include "game/diy/board/DrawingManager.h"

#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"
#include "engine/ui/ScrollView.h"

namespace game {

using engine::PointerEvent;
using studio::ItemCell;
using Kind = DrawingMark::Kind;

static constexpr const char* brushing = "extra/brush_loop";

// ---------------------------------------------------------------- the paper

void DrawingContentArea::Show(const DrawingCanvas& canvas) {
  _contentImage->texture = canvas.Picture();
  _contentImage->material = std::make_shared<engine::Material>("sprite/filmed");
}

bool DrawingContentArea::IsOver(glm::vec2 screen) const {
  const auto at = GetWorld().interface->ToLocal(Object(), screen);
  return at && Object().GetPane()->Area().Contains(*at);
}

glm::vec2 DrawingContentArea::PlaceOf(glm::vec2 screen) const {
  const engine::Rect seen = Object().GetPane()->Area();
  const glm::vec2 at = GetWorld().interface->ToLocal(Object(), screen).value_or(seen.Center());
  const SceneObject& paper = _contentImage->Object();
  const glm::vec2 on =
      paper.transform.ToLocal(Object().transform.ToWorld({glm::clamp(at, seen.Low(), seen.High()), 0}));
  const engine::Rect all = paper.GetPane()->Area();
  return (on - all.Low()) / all.Size() * _contentImage->uv.Size();
}

void DrawingContentArea::OnPointerDown(const PointerEvent& event) {
  if (finger_) return;
  finger_ = event.finger;
  Started(PlaceOf(event.position));
}

void DrawingContentArea::OnDrag(const PointerEvent& event) {
  if (finger_ == event.finger) Moved(PlaceOf(event.position));
}

void DrawingContentArea::OnPointerUp(const PointerEvent& event) {
  if (finger_ != event.finger) return;
  finger_.reset();
  Ended();
}

// ---------------------------------------------------------------- what stands around it

void DrawingManager::Open(DrawingHistory& history, float size, int pixels, const engine::Image* lines) {
  DrawEnd();
  history_ = &history;
  canvas_ = std::make_unique<DrawingCanvas>(history, size, pixels, lines);
  _contentArea->Show(*canvas_);
}

void DrawingManager::OnStart() {
  GameView::OnStart();
  for (const auto& paint : config_->PaintConfigData().ItemDatas) colors_.push_back(paint.BrushColor);
  _toolGrid->Fill(_tools, [](ItemCell& cell, const DrawingTool& tool) {
    cell.Object().SetName(tool.name);
    cell.ShowIcon(tool.icon);
  });
  _sizeParent->Fill(_thicknessSizes, [this](ItemCell& cell, float size) {
    constexpr float smallest = 12, largest = 46;
    cell.Object().SetName("Size" + std::to_string(cell.index + 1));
    cell.icon->Object().GetPane()->SetSize(
        glm::vec2(std::lerp(smallest, largest, size / *std::ranges::max_element(_thicknessSizes))));
  });
  const auto listen = [this](auto& event, auto act) { listening_.push_back(event.Connect(this, std::move(act))); };
  listen(_toolGrid->Tapped, [this](ItemCell& cell) { SwitchTool(static_cast<std::size_t>(cell.index)); });
  listen(_toolContentGrid->Tapped, [this](ItemCell& cell) { SwitchContent(static_cast<std::size_t>(cell.index)); });
  listen(_sizeParent->Tapped, [this](ItemCell& cell) {
    size_ = static_cast<std::size_t>(cell.index);
    if (isDrawing_) Prepare(history_->Newest());
  });
  listen(_contentArea->Started, [this](glm::vec2 place) { DrawStart(place * canvas_->Size()); });
  listen(_contentArea->Moved, [this](glm::vec2 place) { DrawMove(place * canvas_->Size()); });
  listen(_contentArea->Ended, [this] { DrawEnd(); });
  _sizeParent->Choose(_sizeParent->Cells().front());
  _toolGrid->Choose(_toolGrid->Cells().front());
  SwitchTool(0);
}

void DrawingManager::SwitchTool(std::size_t tool) {
  DrawEnd();
  tool_ = tool;
  if (Prints())
    _toolContentGrid->Fill(stamps, [](ItemCell& cell, const std::string& path) {
      cell.Object().SetName(path.substr(path.rfind('/') + 1));
      cell.ShowIcon(path);
    });
  else
    _toolContentGrid->Fill(colors_, [](ItemCell& cell, const engine::Color& color) {
      cell.Object().SetName("Color_" + std::to_string(cell.index));
      cell.icon->color = color;
    });
  const auto cells = _toolContentGrid->Cells();
  SwitchContent(keepsContent ? std::min(content_, cells.size() - 1) : 0);
  _toolContentGrid->Choose(cells[content_]);
  GetWorld().interface->Arrange();
  if (!keepsContent) _toolContentGrid->Object().Get<engine::ScrollView>()->SetShares({0, 1});
  auto& sizes = *_sizeParent->Object().Get<engine::CanvasGroup>();
  sizes.interactable = Tool().thicknessFactor > 0;
  sizes.alpha = sizes.interactable ? 1 : .3f;
}

// The sizes show the colour that they will have.
void DrawingManager::SwitchContent(std::size_t content) {
  content_ = content;
  if (isDrawing_) Prepare(history_->Newest());
  if (Prints()) return;
  for (const ItemCell* size : _sizeParent->Cells()) size->icon->color = colors_[content_];
}

void DrawingManager::OnLateUpdate(float seconds) {
  UpdateButtonStatus();
  if (cursor) MoveCursor();
  if (canvas_) canvas_->Advance(seconds);
}

void DrawingManager::UpdateButtonStatus() const {
  const auto enable = [](const Ref<engine::CanvasGroup>& button, bool isEnabled) {
    if (!button) return;
    button->interactable = isEnabled;
    button->alpha = isEnabled ? 1 : .4f;
  };
  for (const auto& button : {ok, clean, undo}) enable(button, history_ && history_->CanUndo());
  enable(redo, history_ && history_->CanRedo());
}

void DrawingManager::MoveCursor() const {
  const glm::vec2 pointer = GetWorld().machine.input->Pointer();
  cursor->Object().SetActive(_contentArea->IsOver(pointer));
  cursor->GetTransform().SetPosition(GetWorld().interface->ToWorld(pointer));
  cursor->GetTransform().SetLocalScale(glm::vec3(isDrawing_ ? 1 / 1.2f : 1));
  cursor->sprite = GetWorld().assets->Load<engine::Sprite>(Prints() ? stamps[content_] : Tool().icon);
}

void DrawingManager::CleanContent() {
  DrawEnd();
  history_->Clean();
}

void DrawingManager::UndoContent() {
  DrawEnd();
  history_->Undo();
}

void DrawingManager::RedoContent() {
  DrawEnd();
  history_->Redo();
}

// ---------------------------------------------------------------- drawing

void DrawingManager::DrawStart(glm::vec2 place) {
  DrawingMark mark{.kind = Tool().kind, .stroke = {glm::vec3(place, 0)}};
  Prepare(mark);
  if (Prints()) mark.angle = random_->Float(-stampAngle, stampAngle);
  if (mark.kind == Kind::Area && !(mark.area = canvas_->AreaAt(place))) return;
  if (mark.kind == Kind::Area || Prints()) audio_->PlaySound(studio::PavoAudioID::Place_Item, false);
  if (mark.kind == Kind::Area && ColorOf(mark.area) == mark.color) return;
  history_->Add(std::move(mark));
  isDrawing_ = true;
}

// With what is chosen now. A line that is being drawn changes, too.
void DrawingManager::Prepare(DrawingMark& mark) const {
  mark.size = _thicknessSizes[size_] * Tool().thicknessFactor;
  if (Prints())
    mark.sprite = GetWorld().assets->Load<engine::Sprite>(stamps[content_]);
  else
    mark.color = colors_[content_];
}

engine::Color DrawingManager::ColorOf(int area) const {
  engine::Color color;
  for (const DrawingMark& mark : history_->Active())
    if (mark.kind == Kind::Area && mark.area == area) color = mark.color;
  return color;
}

void DrawingManager::DrawMove(glm::vec2 place) {
  constexpr float spacing = 4;
  constexpr std::size_t longest = 60;
  if (!isDrawing_ || Tool().kind == Kind::Ground || Tool().kind == Kind::Area) return;
  DrawingMark& mark = history_->Newest();
  const auto& points = mark.stroke.Points();
  const glm::vec3 point(place, 0);
  if (Prints()) {
    mark.stroke = {point};
  } else if (points.size() < 2 || glm::distance(points.back(), point) >= spacing) {
    mark.stroke.Add(point);
    if (points.size() == 2) audio_->PlaySound(brushing, true);
    if (Tool().createPaintLines) Drip(mark);
    if (points.size() == longest) GoOn(mark);
  }
}

void DrawingManager::DrawEnd() {
  if (std::exchange(isDrawing_, false)) audio_->StopSound(brushing);
}

// A long line goes on as another mark, so that its beginning need not be drawn anew in each frame.
void DrawingManager::GoOn(const DrawingMark& mark) {
  DrawingMark next = mark;
  next.stroke = {mark.stroke.Points().end()[-2], mark.stroke.Points().back()};
  next.drips.clear();
  next.continues = true;
  history_->Add(std::move(next));
}

void DrawingManager::Drip(DrawingMark& mark) {
  constexpr double pause = .15;
  const double now = GetWorld().clock.Time();
  if (now - dripped_ < pause) return;
  dripped_ = now;
  mark.drips.push_back({.from = mark.stroke.Points().back(),
                        .length = mark.size * random_->Float(1, 4),
                        .startWidth = mark.size * random_->Float(.35f, .7f),
                        .endWidth = mark.size * random_->Float(.2f, .4f),
                        .speed = random_->Float(1, 6)});
}

}  // namespace game
