// A short name for bytes of any length: equal digests, equal bytes. No one can find other bytes with the same, so it
// also names files after what came from outside.
#pragma once

#include <string>
#include <string_view>

namespace engine {

class Digest {
 public:
  Digest& Add(std::string_view bytes);               // "a" and "b" give another one than "ab"
  const std::string& Text() const { return text_; }  // 32 letters and digits

 private:
  std::string text_;
};

}  // namespace engine
