// Photos as players have them: huge, damaged, or lying on their side.
#pragma once

#include <filesystem>
#include <future>
#include <optional>
#include <thread>
#include <vector>

#include "engine/draw/Image.h"
#include "framework/kernel/Dispatcher.h"

namespace game {

// The newest first, with those of the folders within.
std::vector<std::filesystem::path> NewestPictures(const std::filesystem::path& folder, std::size_t most);

// Upright, and made smaller to less than twice that many pixels across its shorter side. Nothing for what is no
// picture: the game's thread logs why.
std::optional<engine::Image> ReadPhoto(const std::filesystem::path& file, int side, const framework::Dispatcher& game);

// Does it on a thread of its own. Whoever lets go of the answer does not wait for it: a camera or a folder may hang.
template <class Work>
std::future<std::invoke_result_t<Work>> Apart(Work work) {
  std::packaged_task<std::invoke_result_t<Work>()> task(std::move(work));
  auto answer = task.get_future();
  std::thread(std::move(task)).detach();
  return answer;
}

// A photo that is read apart. Routines wait for it.
class PhotoLoad {
 public:
  PhotoLoad() = default;
  PhotoLoad(std::filesystem::path file, int side, const framework::Dispatcher& game)
      : photo_(Apart([file = std::move(file), side, game] { return ReadPhoto(file, side, game); })) {}
  bool IsSettled() const {
    return photo_.valid() && photo_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  }
  const std::optional<engine::Image>& Result() const { return photo_.get(); }
  bool IsUnderWay() const { return photo_.valid() && !IsSettled(); }

 private:
  std::shared_future<std::optional<engine::Image>> photo_;
};

}  // namespace game
