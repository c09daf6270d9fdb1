// The pictures that a scene names, read on other cores while the game has something else to do:
//
//   assets.Find<EarlyPictures>("CoverPage");  // it opens soon
//
// Whoever loads one of them as a texture gets it from here. FreeUnused() drops those that nobody wanted.
#pragma once

#include <filesystem>
#include <future>
#include <unordered_map>

#include "engine/draw/Image.h"

namespace engine {

class Assets;
class Json;

class EarlyPictures {
 public:
  EarlyPictures(const Assets& assets, const Json& scene);

  static std::optional<std::filesystem::path> Find(const Assets& assets, const std::string& name);
  static Image Read(const std::filesystem::path& file);  // as textures want it; throws Image::Fault
  Image Take(const std::filesystem::path& file);         // the same, and sooner if it is among these

 private:
  using Pictures = std::unordered_map<std::string, Image>;
  std::unordered_map<std::string, std::shared_future<std::shared_ptr<Pictures>>> reading_;  // by file
};

}  // namespace engine
