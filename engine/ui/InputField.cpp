/*
 * Runs a one-line text entry on top of a LineEditor, which holds the characters and the selection;
 * text_ is the UTF-8 copy. Editing starts and ends through the event system's focus: presses and
 * BeginEditing() ask for it, and the focus callbacks change the state. While editing, OnUpdate()
 * feeds typed input to the editor, then Follow() writes the result to the label and shifts it so
 * that the caret stays in view. Draw() adds selection, caret and underline around the label's
 * letters.
 */
#include "engine/ui/InputField.h"

#include <cmath>

#include "engine/draw/Batch.h"
#include "engine/draw/Graphics.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Unicode.h"

namespace engine {
namespace {

constexpr float caretWidth = 2;
constexpr double blinkTime = 0.53;
constexpr double doublePress = 0.4;  // seconds within which a second press takes the whole word

}  // namespace

// ---------------------------------------------------------------- text

void InputField::SetValue(std::string_view text) {
  // The limit has to be set before Insert(), which applies it and drops control characters; Set()
  // alone does neither.
  editor_.most = static_cast<std::size_t>(std::max(0, limit));
  editor_.Set({});
  editor_.Insert(DecodeUtf8(text));
  text_ = EncodeUtf8(editor_.text);
  Follow();
}

void InputField::OnEnable() {
  // The label may still stand shifted from before, so the shift is taken off: at -30 with shift_
  // -30 it rests at 0. Otherwise it would drift with each switching on.
  if (label && label->Object().GetPane()) rest_ = label->Object().GetPane()->AnchoredPosition().x - shift_;
  SetValue(std::string(text_));
}

void InputField::BeginEditing() {
  if (interactable && IsRunning() && IsInteractable(Object())) GetWorld().interface->events.SetFocus(this);
}

void InputField::EndEditing() {
  if (editing_) GetWorld().interface->events.SetFocus(nullptr);
}

void InputField::OnFocusGained() {
  editing_ = true;
  touched_ = GetWorld().clock.UnscaledTime();
  const Interface& interface = *GetWorld().interface;
  const Rect area = Object().AddPane().Area();
  const glm::vec2 low = interface.ToScreen(GetTransform().ToWorld({area.Low(), 0}));
  const glm::vec2 high = interface.ToScreen(GetTransform().ToWorld({area.High(), 0}));
  if (interface.input) interface.input->StartTyping(low, high - low);
}

void InputField::OnFocusLost() {
  editing_ = false;
  unfinished_.clear();
  if (Input* input = GetWorld().interface->input) input->StopTyping();
  // Drops the selection. The unfinished word is already cleared, so Follow() shows the plain text
  // from its beginning.
  editor_.anchor = editor_.caret;
  Follow();
  Ended(std::string(text_));
}

void InputField::OnUpdate(float) {
  const Input* input = editing_ ? GetWorld().interface->input : nullptr;
  if (!input) return;
  const std::u32string composed = DecodeUtf8(input->Unfinished());
  // Without news the blink clock and the label stay as they are.
  if (composed == unfinished_ && input->Typing().empty()) return;
  touched_ = GetWorld().clock.UnscaledTime();
  editor_.most = static_cast<std::size_t>(std::max(0, limit));
  bool finished = false;
  // During a composition keys are skipped, as they belong to it; written text, which has key 0,
  // still goes in.
  for (const Typed& typed : input->Typing())
    if (composed.empty() || typed.key == 0) finished |= editor_.Take(typed) == LineEditor::Result::Finished;
  unfinished_ = composed;
  const std::string before = std::exchange(text_, EncodeUtf8(editor_.text));
  Follow();
  // Keys that just move the caret leave the text equal and raise no event. Listeners get a copy,
  // so they may call SetValue() meanwhile.
  if (before != text_) Changed(std::string(text_));
  if (finished) EndEditing();
}

void InputField::Follow() {
  if (placeholder) placeholder->SetActive(text_.empty() && unfinished_.empty());
  if (!label) return;
  std::u32string shown = editor_.text;
  // The unfinished word is shown at the caret but stays out of the editor's text, and so out of
  // Value().
  shown.insert(editor_.caret, unfinished_);
  label->text = EncodeUtf8(shown);
  label->wrap = label->rich = false;
  const SceneObject* window = label->Object().Parent();
  Pane* pane = label->Object().GetPane();
  if (!pane || !window || !window->GetPane()) return;

  // Beyond the right end the label moves left, until the caret is seen; never further than the text needs.
  const float room = pane->Size().x - caretWidth, width = label->LaidOut().Size().x;
  const float caret = editing_ ? label->LaidOut().LeftOf(CaretOnLabel()) : 0;
  if (width <= room) {
    shift_ = 0;
  } else {
    // The inner clamp keeps caret + shift_ between 0 and room, the outer one leaves no gap at
    // either end of the text. With room 100, width 250 and caret 180, a shift of 0 becomes -80,
    // which puts the caret at the right edge; back at caret 60 it becomes -60, the left edge.
    shift_ = std::clamp(std::clamp(shift_, -caret, room - caret), room - width, 0.f);
  }
  pane->SetAnchoredPosition({rest_ + shift_, pane->AnchoredPosition().y});
}

// ---------------------------------------------------------------- pointer

std::size_t InputField::PlaceAt(glm::vec2 screen) const {
  // The label's own space already contains the shift, so none is added here. Without a label, or
  // when it is seen from its edge, the place is 0.
  const auto point = label ? GetWorld().interface->ToLocal(label->Object(), screen) : std::nullopt;
  return point ? label->LaidOut().CharacterAt(*point - label->Object().GetPane()->Area().Low()) : 0;
}

void InputField::OnPointerDown(const PointerEvent& event) {
  // Read before BeginEditing(), so that the press that brings the focus can't count as the second
  // of a double press.
  const bool again = editing_;
  BeginEditing();
  // While a word is composed, places on the label count its letters too and don't fit the editor's
  // text.
  if (!editing_ || !unfinished_.empty()) return;
  const double now = GetWorld().clock.UnscaledTime();
  const std::size_t place = PlaceAt(event.position);
  // The first press left the caret at its place, so an equal place means the same spot. Selecting
  // a word moves the caret to its end; a third press inside the word therefore sets the caret
  // anew.
  if (again && now - pressed_ < doublePress && place == editor_.caret) {
    editor_.SelectWordAt(place);
  } else {
    editor_.MoveTo(place, false);
  }
  touched_ = pressed_ = now;
}

void InputField::OnDrag(const PointerEvent& event) {
  if (!editing_ || !unfinished_.empty()) return;
  editor_.MoveTo(PlaceAt(event.position), true);
  Follow();
}

// ---------------------------------------------------------------- drawing

InputField::Look InputField::Now() const {
  if (!editing_) return {0, 0, 0, false, shift_};
  const double passed = GetWorld().clock.UnscaledTime() - touched_;
  // The caret shows for the first 0.53 of every 1.06 seconds since touched_: at 0.7 it is off, at
  // 1.2 on again.
  return {CaretOnLabel(), editor_.From(), editor_.To(), std::fmod(passed, 2 * blinkTime) < blinkTime, shift_};
}

bool InputField::TakeChanges() {
  const Look now = Now();
  // The first call reports a change too, as seen_ is still empty.
  return std::exchange(seen_, now) != now;
}

void InputField::Draw(const Brush& brush) {
  if (!editing_ || !label) return;
  const SceneObject& written = label->Object();
  const TextLayout& layout = label->LaidOut();
  const TextLayout::Line& line = layout.Lines().front();
  const Rect room = written.GetPane()->Area();
  const glm::vec2 least = room.Low() - glm::vec2(shift_, 0);  // what is left of it is cut off
  // Takes a stretch in the layout's measure and cuts it to the visible part: with shift_ -80 and a
  // label rectangle from 0 to 100, what lies between 80 and 180 is drawn.
  const auto mark = [&](float from, float to, const Color& color) {
    from = std::max(from + room.x, least.x);
    to = std::min(to + room.x, least.x + room.width);
    if (to <= from) return;
    brush.batch.Quad(*Graphics::Get().White(),
                     {from, room.y + line.middle - line.height * 0.45f, to - from, line.height * 0.9f}, {0, 0, 1, 1},
                     color);
  };
  brush.batch.SetTransform(written.transform.Matrix());
  const Look now = Now();
  if (now.from < now.to) mark(layout.LeftOf(now.from), layout.LeftOf(now.to), brush.item.color);
  const float caret = layout.LeftOf(now.caret);
  if (now.blink) mark(caret, caret + caretWidth, label->color.WithAlpha(label->color.a * brush.item.scope.alpha));
  // Underlines the unfinished word, which reaches from the editor's caret to the caret on the
  // label.
  if (!unfinished_.empty())
    brush.batch.Quad(
        *Graphics::Get().White(),
        {room.x + layout.LeftOf(editor_.caret), room.y + line.base - 4, caret - layout.LeftOf(editor_.caret), 1.5f},
        {0, 0, 1, 1}, label->color);
}

}  // namespace engine
