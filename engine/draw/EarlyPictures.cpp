#include "engine/draw/EarlyPictures.h"

#include <array>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/device/Files.h"
#include "engine/draw/Graphics.h"

namespace engine {
namespace {

constexpr int canvasHeight = 768;

// A window a little higher than the canvas still looks better with the plain scale than with halved pixels.
bool WantsLargeArt() {
  return Graphics::Get().Screen().Height() > canvasHeight * 5 / 4;
}

void FindAll(const Assets& assets, const Json& content, std::set<std::string>& files) {
  for (const Json& item : content.Items()) FindAll(assets, item, files);
  for (const auto& [key, value] : content.Members()) FindAll(assets, value, files);
  if (!content.IsText() || content.AsText().find('/') == std::string::npos) return;
  if (const auto file = EarlyPictures::Find(assets, assets.Place(content.AsText()))) files.insert(file->string());
}

}  // namespace

std::optional<std::filesystem::path> EarlyPictures::Find(const Assets& assets, const std::string& name) {
  const std::array<const char*, 4> endings =
      WantsLargeArt() ? std::array{"@2.png", ".png", ".jpg", ""} : std::array{".png", "@2.png", ".jpg", ""};
  for (const char* ending : endings)
    if (auto file = Below(assets.Folder(), "resources/" + name + ending);
        file && std::filesystem::is_regular_file(*file))
      return file;
  return std::nullopt;
}

Image EarlyPictures::Read(const std::filesystem::path& file) {
  Image image = Image::Load(file);
  image.SpreadColors();
  return image;
}

Image EarlyPictures::Take(const std::filesystem::path& file) {
  if (const auto found = reading_.find(file.string()); found != reading_.end())
    if (auto picture = found->second.get()->extract(file.string())) return std::move(picture.mapped());
  return Read(file);
}

EarlyPictures::EarlyPictures(const Assets& assets, const Json& scene) {
  std::set<std::string> files;
  FindAll(assets, scene, files);
  constexpr std::size_t workers = 3;
  std::array<std::vector<std::string>, workers> shares;
  for (std::size_t next = 0; const std::string& file : files) shares[next++ % workers].push_back(file);
  for (const std::vector<std::string>& share : shares) {
    const std::shared_future reading = std::async([share] {
      auto pictures = std::make_shared<Pictures>();
      for (const std::string& file : share) try {
          pictures->emplace(file, Read(file));
        } catch (const Image::Fault&) {  // whoever loads it says so
        }
      return pictures;
    });
    for (const std::string& file : share) reading_[file] = reading;
  }
}

}  // namespace engine
