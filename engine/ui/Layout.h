// Places the children of its object. It does so at once when it is switched on, and by the end of any frame in which
// children came, went or changed their size; it leaves alone what moves them in between. Switched off it lets go of
// them.
#pragma once

#include "engine/object/ComponentTypes.h"
#include "engine/ui/TextLayout.h"

namespace engine {

// Whatever knows how large it wants to be: texts and layouts.
class Measured {
 public:
  virtual ~Measured() = default;
  virtual glm::vec2 PreferredSize() const = 0;
};

// Works in the layout step, repeatedly until nothing moves any more.
class Arranger : public Component {
 public:
  virtual bool Arrange() = 0;  // whether something changed

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

class Layout : public Arranger, public Measured {
 public:
  Margins padding;
  Align align = Align::TopLeft;  // of all children together, if there is more room

  bool Arrange() override;
  void ArrangeAnew();  // even if nothing changed

 protected:
  void OnEnable() override;
  std::vector<SceneObject*> Placed() const;  // the active children
  virtual void Place(const std::vector<SceneObject*>& children) = 0;
  virtual void AddSettings(std::vector<float>& state) const = 0;  // a change of these places all anew

 private:
  std::vector<float> state_;
  std::vector<Ref<SceneObject>> children_;
};

class GridLayout : public Layout {
 public:
  enum class Constraint { Free, Columns, Rows };  // Free: as many columns as there is room for

  glm::vec2 cell{100};
  glm::vec2 spacing{0};
  Constraint constraint = Constraint::Free;
  int count = 1;  // of columns or rows
  FIELDS(GridLayout, padding, align, cell, spacing, constraint, count)

  glm::vec2 PreferredSize() const override;

 private:
  struct Table {
    int columns, rows;
  };
  Table TableFor(std::size_t children) const;
  glm::vec2 Extent(const Table& table) const;
  void Place(const std::vector<SceneObject*>& children) override;
  void AddSettings(std::vector<float>& state) const override;
};
ENUM_NAMES(GridLayout::Constraint, Free, Columns, Rows)

// A row or a column of children that keep their own size.
class LineLayout : public Layout {
 public:
  float spacing = 0;
  bool fills = false;  // children take the whole breadth of the line

  glm::vec2 PreferredSize() const override;

 protected:
  explicit LineLayout(int axis) : axis_(axis) {}

 private:
  void Place(const std::vector<SceneObject*>& children) override;
  void AddSettings(std::vector<float>& state) const override;

  int axis_;
};

class HorizontalLayout : public LineLayout {
 public:
  HorizontalLayout() : LineLayout(0) {}
  FIELDS(HorizontalLayout, padding, align, spacing, fills)
};
class VerticalLayout : public LineLayout {
 public:
  VerticalLayout() : LineLayout(1) {}
  FIELDS(VerticalLayout, padding, align, spacing, fills)
};

// Makes its object as large as its text or layout wants to be.
class ContentFitter : public Arranger {
 public:
  bool horizontal = false, vertical = true;
  Ref<SceneObject> of;  // what is measured, if not the object itself
  glm::vec2 least{0}, extra{0};
  FIELDS(ContentFitter, horizontal, vertical, of, least, extra)

  bool Arrange() override;
};

}  // namespace engine
