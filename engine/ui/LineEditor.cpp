/*
 * Edits one line of text, kept as code points with a caret and an anchor; what lies between them
 * is selected, and nothing is when they are equal. Take() turns typed text and keys into calls of
 * the other methods. Apart from Set(), changes of the text go through Insert(), which replaces the
 * selection and keeps to the limit.
 */
#include "engine/ui/LineEditor.h"

#include <SDL.h>

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/Unicode.h"

namespace engine {

void LineEditor::Set(std::u32string_view all) {
  text = all;
  caret = anchor = text.size();
}

void LineEditor::MoveTo(std::size_t place, bool select) {
  caret = std::min(place, text.size());
  if (!select) anchor = caret;
}

void LineEditor::SelectWordAt(std::size_t place) {
  // Spaces alone divide words. In "one two", place 5 selects 4 to 7, while place 3, right before
  // the space, selects "one".
  anchor = caret = std::min(place, text.size());
  while (anchor > 0 && text[anchor - 1] != ' ') --anchor;
  while (caret < text.size() && text[caret] != ' ') ++caret;
}

void LineEditor::Insert(std::u32string_view written) {
  std::u32string fitting;
  for (const char32_t c : written)
    if (c >= ' ' && c != 0x7F) fitting.push_back(c);  // one line, so no breaks
  const std::size_t kept = text.size() - (To() - From());
  // With most 10, 9 letters and 2 of them selected, 7 are kept and 3 more fit. The inner min stops
  // the unsigned difference from wrapping when the text is already too long.
  if (most > 0) fitting.resize(std::min(fitting.size(), most - std::min(most, kept)));
  const std::size_t from = From();
  text.replace(from, To() - from, fitting);
  caret = anchor = from + fitting.size();
}

std::size_t LineEditor::Beside(int direction, bool wholeWord) const {
  std::size_t at = caret;
  const auto isOver = [&] { return direction < 0 ? at == 0 : at == text.size(); };
  const auto next = [&] { return text[direction < 0 ? at - 1 : at]; };
  if (isOver()) return at;
  // By words it first skips spaces, then letters: in "one two" it goes back from 7 to 4, and from
  // 4 to 0.
  if (!wholeWord) return at + direction;
  while (!isOver() && next() == ' ') at += direction;
  while (!isOver() && next() != ' ') at += direction;
  return at;
}

void LineEditor::Erase(std::size_t to) {
  // A selection is erased as it is and "to" ignored; otherwise the stretch up to "to" becomes the
  // selection, which the empty Insert() removes.
  if (caret == anchor) caret = to;
  Insert({});
}

void LineEditor::Copy() const {
  // Without a selection the clipboard keeps what it has.
  if (caret != anchor) SDL_SetClipboardText(EncodeUtf8(text.substr(From(), To() - From())).c_str());
}

LineEditor::Result LineEditor::Take(const Typed& typed) {
  if (typed.key == 0) {
    Insert(DecodeUtf8(typed.text));
    return Result::Going;
  }
  // Left and right without Shift then go to the edge of the selection instead of one step on.
  const bool selected = caret != anchor && !typed.shift;
  switch (typed.key) {
    case SDLK_LEFT:
      MoveTo(selected ? From() : Beside(-1, typed.control), typed.shift);
      break;
    case SDLK_RIGHT:
      MoveTo(selected ? To() : Beside(1, typed.control), typed.shift);
      break;
    case SDLK_HOME:
      MoveTo(0, typed.shift);
      break;
    case SDLK_END:
      MoveTo(text.size(), typed.shift);
      break;
    case SDLK_BACKSPACE:
      Erase(Beside(-1, typed.control));
      break;
    case SDLK_DELETE:
      Erase(Beside(1, typed.control));
      break;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Result::Finished;
  }
  if (!typed.control) return Result::Going;
  switch (typed.key) {
    case SDLK_a:
      anchor = 0;
      caret = text.size();
      break;
    case SDLK_c:
      Copy();
      break;
    case SDLK_x:
      Copy();
      if (caret != anchor) Insert({});
      break;
    case SDLK_v:
      if (char* copied = SDL_GetClipboardText()) {
        // Insert() drops line breaks from what is pasted; SDL's copy has to be freed with
        // SDL_free.
        Insert(DecodeUtf8(copied));
        SDL_free(copied);
      }
      break;
  }
  return Result::Going;
}

}  // namespace engine
