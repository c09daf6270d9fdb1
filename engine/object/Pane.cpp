#include "engine/object/Pane.h"

#include <sstream>

#include "engine/object/SceneObject.h"

namespace engine {
namespace {

Rect ParentArea(const SceneObject& object) {
  const SceneObject* parent = object.Parent();
  const Pane* pane = parent ? parent->GetPane() : nullptr;
  return pane ? pane->Area() : Rect{};
}

// Where the anchored position counts from.
glm::vec2 AnchorPoint(const Rect& parent, glm::vec2 min, glm::vec2 max, glm::vec2 pivot) {
  return parent.Low() + parent.Size() * glm::mix(min, max, pivot);
}

}  // namespace

void Pane::SetAnchors(glm::vec2 min, glm::vec2 max) {
  anchorMin_ = min;
  anchorMax_ = max;
  Refresh();
}

void Pane::SetPivot(glm::vec2 pivot) {
  pivot_ = pivot;
  Refresh();
}

void Pane::SetSizeDelta(glm::vec2 size) {
  sizeDelta_ = size;
  Refresh();
}

void Pane::SetAnchoredPosition(glm::vec2 position) {
  anchored_ = position;
  Refresh();
}

void Pane::SetSize(glm::vec2 size) {
  SetSizeDelta(sizeDelta_ + size - size_);
}

void Pane::SetOffsets(glm::vec2 min, glm::vec2 max) {
  sizeDelta_ = max - min;
  anchored_ = glm::mix(min, max, pivot_);
  Refresh();
}

void Pane::CopyFrom(const Pane& other) {
  anchorMin_ = other.anchorMin_;
  anchorMax_ = other.anchorMax_;
  pivot_ = other.pivot_;
  sizeDelta_ = other.sizeDelta_;
  anchored_ = other.anchored_;
  Refresh();
}

void Pane::TakePosition() {
  const glm::vec2 position = object_.transform.LocalPosition();
  anchored_ = position - AnchorPoint(ParentArea(object_), anchorMin_, anchorMax_, pivot_);
}

void Pane::Refresh() {
  const Rect parent = ParentArea(object_);
  size_ = parent.Size() * (anchorMax_ - anchorMin_) + sizeDelta_;
  const glm::vec2 position = AnchorPoint(parent, anchorMin_, anchorMax_, pivot_) + anchored_;
  object_.transform.position_ = glm::vec3(position, object_.transform.position_.z);
  object_.transform.Moved();
  for (const auto& child : object_.Children())
    if (Pane* pane = child->GetPane()) pane->Refresh();
}

void Pane::ReadFrom(const Json& from, Reading& reading) {
  struct Given {
    std::string anchor;
    std::optional<glm::vec2> anchorMin, anchorMax, pivot, size, position;
    std::optional<Margins> margins;  // for what is stretched
    FIELDS(Given, anchor, anchorMin, anchorMax, pivot, size, position, margins)
  } given;
  Read(given, from, reading);

  if (!given.anchor.empty()) {
    anchorMin_ = anchorMax_ = pivot_ = glm::vec2(0.5f);
    anchored_ = glm::vec2(0);
  }
  std::istringstream words(given.anchor);
  for (std::string word; words >> word;) {
    const auto hold = [&](int axis, float at) { anchorMin_[axis] = anchorMax_[axis] = pivot_[axis] = at; };
    const auto stretch = [&](int axis) {
      anchorMin_[axis] = 0, anchorMax_[axis] = 1;
      if (!given.size) sizeDelta_[axis] = 0;
    };
    if (word == "left") {
      hold(0, 0);
    } else if (word == "right") {
      hold(0, 1);
    } else if (word == "bottom") {
      hold(1, 0);
    } else if (word == "top") {
      hold(1, 1);
    } else if (word == "wide") {
      stretch(0);
    } else if (word == "high") {
      stretch(1);
    } else if (word == "stretch") {
      stretch(0), stretch(1);
    } else if (word != "center") {
      reading.Report(from["anchor"], "expected center, left, right, bottom, top, wide, high or stretch");
    }
  }
  if (given.anchorMin) anchorMin_ = *given.anchorMin;
  if (given.anchorMax) anchorMax_ = *given.anchorMax;
  if (given.pivot) pivot_ = *given.pivot;
  if (given.size) sizeDelta_ = *given.size;
  if (given.position) anchored_ = *given.position;
  if (given.margins) {
    const glm::vec2 low{given.margins->left, given.margins->bottom}, high{given.margins->right, given.margins->top};
    for (int axis = 0; axis < 2; ++axis) {
      if (anchorMin_[axis] == anchorMax_[axis]) continue;
      sizeDelta_[axis] = -low[axis] - high[axis];
      anchored_[axis] = glm::mix(low[axis], -high[axis], pivot_[axis]);
    }
  }
  Refresh();
}

}  // namespace engine
