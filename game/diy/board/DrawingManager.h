// What stands around paper: tools, what each of them offers, sizes, and the buttons that take back. The template
// diy/board/Easel holds it all; whoever uses it says what is drawn on.
#pragma once

#include "engine/device/Random.h"
#include "engine/ui/Element.h"
#include "game/diy/board/DrawingCanvas.h"
#include "studio/design/DesignConfig.h"
#include "studio/ui/ItemList.h"

namespace game {

// The part of the paper that is seen. The finger that came first draws, and a line that leaves it runs along its edge.
class DrawingContentArea : public Component, public engine::PressHandler, public engine::DragHandler {
 public:
  Ref<engine::RawPicture> _contentImage;  // the paper, of which more may lie outside
  FIELDS(DrawingContentArea, _contentImage)

  Event<glm::vec2> Started, Moved;  // with the place on the picture: 0 to 1, more if it repeats
  Event<> Ended;

  void Show(const DrawingCanvas& canvas);
  bool IsOver(glm::vec2 screen) const;

  bool DragsAtOnce() const override { return true; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;

 protected:
  void OnDisable() override { finger_.reset(); }  // nobody tells it when that one is lifted

 private:
  glm::vec2 PlaceOf(glm::vec2 screen) const;
  std::optional<int> finger_;
};

struct DrawingTool {
  std::string name, icon;
  DrawingMark::Kind kind = DrawingMark::Kind::Line;
  float thicknessFactor = 1;  // of the chosen size
  bool createPaintLines = false;
  FIELDS(DrawingTool, name, icon, kind, thicknessFactor, createPaintLines)
};

class DrawingManager : public framework::GameView {
 public:
  std::vector<DrawingTool> _tools;
  std::vector<std::string> stamps;
  std::vector<float> _thicknessSizes;
  bool keepsContent = false;  // another tool goes on with the same colour, not with its first
  float stampAngle = 0;       // that stamps are off at most, in degrees
  Ref<DrawingContentArea> _contentArea;
  Ref<studio::ItemList> _toolGrid, _toolContentGrid, _sizeParent;
  Ref<engine::CanvasGroup> ok, clean, undo, redo;
  Ref<engine::Picture> cursor;  // the tool in her hand, while she is over the paper
  FIELDS(DrawingManager, _tools, stamps, _thicknessSizes, keepsContent, stampAngle, _contentArea, _toolGrid,
         _toolContentGrid, _sizeParent, ok, clean, undo, redo, cursor)
  OPERATIONS(DrawingManager, CleanContent, UndoContent, RedoContent)

  void Open(DrawingHistory& history, float size, int pixels, const engine::Image* lines = nullptr);
  const DrawingCanvas& Canvas() const { return *canvas_; }

  void CleanContent();
  void UndoContent();
  void RedoContent();

 protected:
  void OnStart() override;
  void OnLateUpdate(float seconds) override;
  void OnDisable() override { DrawEnd(); }

 private:
  const DrawingTool& Tool() const { return _tools[tool_]; }
  bool Prints() const { return Tool().kind == DrawingMark::Kind::Stamp; }
  void SwitchTool(std::size_t tool);
  void SwitchContent(std::size_t content);
  void DrawStart(glm::vec2 place);
  void Prepare(DrawingMark& mark) const;
  void DrawMove(glm::vec2 place);
  void DrawEnd();
  void GoOn(const DrawingMark& mark);
  engine::Color ColorOf(int area) const;
  void Drip(DrawingMark& mark);
  void UpdateButtonStatus() const;
  void MoveCursor() const;

  Inject<studio::DIYConfigData> config_;
  Inject<engine::Random> random_;
  Inject<studio::PavoAudio> audio_;
  DrawingHistory* history_ = nullptr;
  std::unique_ptr<DrawingCanvas> canvas_;
  std::vector<engine::Color> colors_;
  std::size_t tool_ = 0, content_ = 0, size_ = 0;
  bool isDrawing_ = false;
  double dripped_ = 0;  // when it did last
  std::vector<Connection> listening_;
};

}  // namespace game
