/*
 * Computes the places of an object's children in grids or lines, and fits objects to their
 * content. Arrangers register with the interface, which calls Arrange() over and over in the
 * layout step. Layout::Arrange() compares area, settings and children with those of its last
 * placing and calls Place() just when they differ, which lets the rounds end. PreferredSize() goes
 * the other way: it tells ContentFitter how much room the children need.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Interface.h"

namespace engine {
namespace {

// Gives a child this place in its parent's space, whatever its pivot is.
void Put(SceneObject& child, const Rect& place) {
  constexpr glm::vec2 upperLeft{0, 1};  // children stay there when the parent grows
  Pane& pane = child.AddPane();
  if (pane.AnchorMin() != upperLeft || pane.AnchorMax() != upperLeft) pane.SetAnchors(upperLeft, upperLeft);
  if (pane.Size() != place.Size()) pane.SetSize(place.Size());
  // The position is that of the pivot: a place of 100 by 40 at (10, 20) with a pivot in the middle
  // gives (60, 40).
  const glm::vec2 at = place.Low() + pane.Pivot() * place.Size();
  child.transform.SetLocalPosition({at, child.transform.LocalPosition().z});
}

glm::vec2 SizeOf(const SceneObject& child) {
  const Pane* pane = child.GetPane();
  return pane ? pane->Size() : glm::vec2(0);
}

// The shares of free room before the children.
glm::vec2 FreeBefore(Align align) {
  // Needs Align to count three to a row from the upper left. Value 5 gives (1, 0.5): all free room
  // goes to the left and half of it above.
  return glm::vec2(static_cast<int>(align) % 3, static_cast<int>(align) / 3) / 2.f;
}

glm::vec2 Around(const Margins& padding) {
  return {padding.left + padding.right, padding.bottom + padding.top};
}

}  // namespace

void Arranger::OnEnable() {
  if (Interface* interface = GetWorld().interface) interface->arrangers_.push_back(this);
}

void Arranger::OnDisable() {
  if (Interface* interface = GetWorld().interface) std::erase(interface->arrangers_, this);
}

void Layout::OnEnable() {
  Arranger::OnEnable();
  ArrangeAnew();
}

std::vector<SceneObject*> Layout::Placed() const {
  std::vector<SceneObject*> placed;
  for (const auto& child : Object().Children())
    if (child->IsSelfActive()) placed.push_back(child.get());
  return placed;
}

void Layout::ArrangeAnew() {
  // A fresh state has at least nine numbers, so it can't equal an empty one and Arrange() places
  // the children.
  state_.clear();
  Arrange();
}

bool Layout::Arrange() {
  const Rect area = Object().AddPane().Area();
  const std::vector<SceneObject*> children = Placed();
  std::vector<float> state{area.x,       area.y,         area.width,    area.height, static_cast<float>(align),
                           padding.left, padding.bottom, padding.right, padding.top};
  AddSettings(state);
  // Children are compared in order, so a swap of two counts as a change as well.
  if (state == state_ && std::ranges::equal(children, children_, [](auto* a, const auto& b) { return b == a; }))
    return false;
  Place(children);
  state_ = std::move(state);
  children_.assign(children.begin(), children.end());
  return true;
}

// ---------------------------------------------------------------- grids

GridLayout::Table GridLayout::TableFor(std::size_t children) const {
  // At least 1, because it divides below.
  const int all = static_cast<int>(children), fixed = std::max(1, count);
  // Divides rounding up: 7 children in 3 rows need (7 + 2) / 3 = 3 columns.
  if (constraint == Constraint::Rows) return {(all + fixed - 1) / fixed, std::min(all, fixed)};
  // One spacing is added because n columns have n - 1 gaps. Width 320, cells of 100 and spacing 10
  // give 330.01 / 110, so 3 columns; the 0.01 keeps a rounding error from losing the third.
  const float room = SizeOf(Object()).x - Around(padding).x + spacing.x;
  const int columns = constraint == Constraint::Columns
                          ? fixed
                          : std::max(1, static_cast<int>((room + 0.01f) / std::max(1.f, cell.x + spacing.x)));
  return {std::min(all, columns), (all + columns - 1) / columns};
}

glm::vec2 GridLayout::Extent(const Table& table) const {
  const glm::vec2 cells(table.columns, table.rows);
  // Takes off the spacing after the last cell: 3 columns of 100 with 10 between are 320. An empty
  // table would come out negative, hence the 0.
  return glm::max(glm::vec2(0), cells * (cell + spacing) - spacing);
}

glm::vec2 GridLayout::PreferredSize() const {
  return Extent(TableFor(Placed().size())) + Around(padding);
}

void GridLayout::AddSettings(std::vector<float>& state) const {
  state.insert(state.end(),
               {cell.x, cell.y, spacing.x, spacing.y, static_cast<float>(constraint), static_cast<float>(count)});
}

void GridLayout::Place(const std::vector<SceneObject*>& children) {
  const Rect area = Object().GetPane()->Area();
  const Table table = TableFor(children.size());
  // Negative when the cells need more than there is; a centered grid then sticks out on both
  // sides.
  const glm::vec2 free = (area.Size() - Around(padding) - Extent(table)) * FreeBefore(align);
  const glm::vec2 start{area.x + padding.left + free.x, area.Top() - padding.top - free.y};
  // With fixed rows the children fill downwards first: in 2 rows, child 5 lands in column 2, row
  // 1, both counted from 0.
  const bool byColumns = constraint == Constraint::Rows;
  for (int i = 0; i < static_cast<int>(children.size()); ++i) {
    const int column = byColumns ? i / table.rows : i % table.columns,
              row = byColumns ? i % table.rows : i / table.columns;
    const glm::vec2 step = (cell + spacing) * glm::vec2(column, row);
    Put(*children[i], {start.x + step.x, start.y - step.y - cell.y, cell.x, cell.y});
  }
}

// ---------------------------------------------------------------- lines

glm::vec2 LineLayout::PreferredSize() const {
  glm::vec2 size(0);
  for (const SceneObject* child : Placed()) {
    const glm::vec2 own = SizeOf(*child);
    // Lengths add up along the axis, with spacing once something stands before; across it the
    // largest child counts. Lengths 50 and 30 with spacing 10 make 90.
    size[axis_] += own[axis_] + (size[axis_] > 0 ? spacing : 0);
    size[1 - axis_] = std::max(size[1 - axis_], own[1 - axis_]);
  }
  return size + Around(padding);
}

void LineLayout::AddSettings(std::vector<float>& state) const {
  state.insert(state.end(), {spacing, static_cast<float>(fills)});
  // The sizes belong to the state, since a child that grows pushes those behind it. When fills
  // makes Place() resize children, the next round sees other sizes and places once more before it
  // settles.
  for (const SceneObject* child : Placed()) {
    const glm::vec2 size = SizeOf(*child);
    state.insert(state.end(), {size.x, size.y});
  }
}

void LineLayout::Place(const std::vector<SceneObject*>& children) {
  const Rect area = Object().GetPane()->Area();
  const glm::vec2 room = area.Size() - Around(padding), before = FreeBefore(align);
  // In a row with room for 200 and children of 50 and 30, spacing 10, 110 is free; centered, the
  // first starts at 55 and the second at 55 + 50 + 10 = 115.
  const float free = room[axis_] - (PreferredSize() - Around(padding))[axis_];
  float used = free * before[axis_];
  for (SceneObject* child : children) {
    glm::vec2 size = SizeOf(*child);
    if (fills) size[1 - axis_] = room[1 - axis_];
    glm::vec2 from;  // the left and upper edge
    from[axis_] = used;
    from[1 - axis_] = (room - size)[1 - axis_] * before[1 - axis_];
    // The offsets run down from the upper edge while y grows upwards, so the child's height comes
    // off as well to reach its lower edge.
    Put(*child, {area.x + padding.left + from.x, area.Top() - padding.top - from.y - size.y, size.x, size.y});
    used += size[axis_] + spacing;
  }
}

// ---------------------------------------------------------------- fitting

bool ContentFitter::Arrange() {
  const SceneObject& measured = of ? *of : Object();
  const auto* content = measured.Get<Measured>();
  const auto* component = dynamic_cast<const Component*>(content);
  // Also ends here when nothing measurable is found; a text or layout that is switched off doesn't
  // change the size.
  if (!component || !component->IsRunning()) return false;
  Pane& pane = Object().AddPane();
  const glm::vec2 wanted = glm::max(least, content->PreferredSize() + extra);
  // A direction that isn't fitted keeps its present size.
  const glm::vec2 size{horizontal ? wanted.x : pane.Size().x, vertical ? wanted.y : pane.Size().y};
  // Tiny differences count as none, or rounding could keep the rounds going.
  if (glm::distance(size, pane.Size()) < 0.01f) return false;
  pane.SetSize(size);
  return true;
}

}  // namespace engine
