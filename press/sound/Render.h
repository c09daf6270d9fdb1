// From the texts to finished sounds.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "press/sound/Buffer.h"
#include "press/sound/Score.h"
#include "press/sound/Synth.h"

namespace press::sound {

// An entry of effects.txt or instruments.txt: a heading with settings, then its layers.
struct Recipe {
  std::string name;
  Settings settings;
  Instrument layers;
  std::string text;  // all of it, without comments
};

std::vector<Recipe> ReadRecipes(const std::filesystem::path& file);  // throws Fault

Buffer RenderSong(const Song& song, const std::map<std::string, Recipe>& instruments,
                  const std::filesystem::path& soundFont);
Buffer RenderEffect(const Recipe& recipe);

}  // namespace press::sound
