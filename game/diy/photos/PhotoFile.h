// Photos as players have them: huge, damaged, or lying on their side.
#pragma once

#include <filesystem>
#include <future>
#include <optional>
#include <vector>

#include "engine/draw/Image.h"

namespace game {

// The newest first, with those of the folders within.
std::vector<std::filesystem::path> NewestPictures(const std::filesystem::path& folder, std::size_t most);

// Upright, and made smaller to less than twice that many pixels across its shorter side. Nothing for what is no
// picture.
std::optional<engine::Image> ReadPhoto(const std::filesystem::path& file, int side);

// The same on a thread of its own. Routines wait for it.
class PhotoLoad {
 public:
  PhotoLoad() = default;
  PhotoLoad(std::filesystem::path file, int side)
      : photo_(std::async(std::launch::async, ReadPhoto, std::move(file), side)) {}
  bool IsSettled() const {
    return photo_.valid() && photo_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  }
  const std::optional<engine::Image>& Result() const { return photo_.get(); }
  bool IsUnderWay() const { return photo_.valid() && !IsSettled(); }

 private:
  std::shared_future<std::optional<engine::Image>> photo_;
};

}  // namespace game
