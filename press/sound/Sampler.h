// Plays the sampled instruments of a sound font, one part at a time and dry: room and place are added in the mix.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "press/sound/Buffer.h"

namespace press::sound {

struct KeyEvent {
  std::int64_t at;
  int key, velocity;  // 0 ends the note
};

// gm:73, gm:8/24 (bank/preset) or kit:0/38 (kit/key). Throws std::runtime_error.
void PlaySampled(const std::string& instrument, std::vector<KeyEvent> events, const std::filesystem::path& soundFont,
                 Buffer& out);

}  // namespace press::sound
