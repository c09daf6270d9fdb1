// A text of an interface. Its fields may be set at any time; sizes answer at once for what stands in them.
#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TextLayout.h"

namespace engine {

class Text : public Graphic, public TextStyle, public Measured {
 public:
  static constexpr Color ink{0x43 / 255.f, 0x20 / 255.f, 0x4F / 255.f};

  Text() {
    color = ink;
    catchesPointer = false;
  }

  std::string text;
  bool shadow = false;  // for white on colour: the same text in ink, a little lower
  FIELDS(Text, text, font, size, color, align, overflow, wrap, rich, smallest, lineHeight, shadow, catchesPointer)

  float PreferredWidth() const;   // on as few lines as the text allows
  float PreferredHeight() const;  // at the present width
  glm::vec2 PreferredSize() const override { return {PreferredWidth(), PreferredHeight()}; }
  const TextLayout& LaidOut() const;

  void Draw(const Brush& brush) override;
  bool TakeChanges() override;

 private:
  struct Input {
    std::string text;
    TextStyle style;
    glm::vec2 room;
    int version;
  };
  glm::vec2 Room() const;
  bool TakeInput(std::optional<Input>& seen) const;  // whether it differs
  void DrawLetters(const Brush& brush, glm::vec2 shift, float pixels, const Color* color) const;

  mutable TextLayout layout_;
  mutable std::optional<Input> laidOut_;
  std::optional<Input> seen_;
  bool seenShadow_ = false;
  float drawnPixels_ = 0, lastPixels_ = 0;
};

}  // namespace engine
