// One line of text while it is written: caret, selection, and what each key does to them.
#pragma once

#include <string>

namespace engine {

struct Typed;

class LineEditor {
 public:
  std::u32string text;
  std::size_t caret = 0, anchor = 0;  // what lies between the two is selected
  std::size_t most = 0;               // characters; 0 is no limit

  std::size_t From() const { return caret < anchor ? caret : anchor; }
  std::size_t To() const { return caret < anchor ? anchor : caret; }
  void Set(std::u32string_view text);  // the caret goes to its end
  void MoveTo(std::size_t place, bool select);
  void SelectWordAt(std::size_t place);
  void Insert(std::u32string_view written);  // in place of the selection

  enum class Result { Going, Finished };
  Result Take(const Typed& typed);

 private:
  std::size_t Beside(int direction, bool wholeWord) const;
  void Erase(std::size_t to);
  void Copy() const;
};

}  // namespace engine
