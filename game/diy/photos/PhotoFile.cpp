#include "game/diy/photos/PhotoFile.h"

#include <algorithm>
#include <cctype>

#include "engine/device/Files.h"
#include "engine/device/Log.h"

namespace game {

using engine::Image;

namespace {

bool IsPicture(const std::filesystem::path& file) {
  std::string ending = file.extension().string();
  std::ranges::transform(ending, ending.begin(), [](unsigned char c) { return std::tolower(c); });
  return ending == ".jpg" || ending == ".jpeg" || ending == ".png";
}

// ---------------------------------------------------------------- which side is up

// Cameras write how they were held into the file's first part; 1 is upright.
class CameraNotes {
 public:
  explicit CameraNotes(std::string_view file) {
    const std::size_t notes = file.substr(0, 65536).find(std::string_view("Exif\0\0", 6));
    if (notes != std::string_view::npos) notes_ = file.substr(notes + 6, 65536);
  }

  int Side() const {
    constexpr unsigned side = 0x112, entry = 12;
    const std::size_t list = Number(4, 4);
    for (std::size_t i = 0; i < Number(list, 2); ++i)
      if (Number(list + 2 + i * entry, 2) == side) return static_cast<int>(Number(list + 2 + i * entry + 8, 2));
    return 1;
  }

 private:
  // 0 beyond the end, which ends every search.
  std::size_t Number(std::size_t at, std::size_t bytes) const {
    if (at > notes_.size() || notes_.size() - at < bytes) return 0;
    std::size_t number = 0;
    const bool isLowFirst = notes_.starts_with("II");
    for (std::size_t i = 0; i < bytes; ++i)
      number = number << 8 | static_cast<unsigned char>(notes_[at + (isLowFirst ? bytes - 1 - i : i)]);
    return number;
  }
  std::string_view notes_;
};

Image Upright(const Image& photo, int side) {
  const int width = photo.Width(), height = photo.Height();
  if (side != 3 && side != 6 && side != 8) return photo;
  Image turned(side == 3 ? width : height, side == 3 ? height : width);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      if (side == 3) turned.At(width - 1 - x, height - 1 - y) = photo.At(x, y);
      if (side == 6) turned.At(y, width - 1 - x) = photo.At(x, y);
      if (side == 8) turned.At(height - 1 - y, x) = photo.At(x, y);
    }
  return turned;
}

Image Half(const Image& photo) {
  Image half(photo.Width() / 2, photo.Height() / 2);
  for (int y = 0; y < half.Height(); ++y)
    for (int x = 0; x < half.Width(); ++x) {
      glm::ivec4 sum(2);
      for (const auto& [right, up] : {std::pair(0, 0), {1, 0}, {0, 1}, {1, 1}}) {
        const engine::Pixel& pixel = photo.At(2 * x + right, 2 * y + up);
        sum += glm::ivec4(pixel.r, pixel.g, pixel.b, pixel.a);
      }
      const glm::tvec4<std::uint8_t> mean(sum / 4);
      half.At(x, y) = {mean.r, mean.g, mean.b, mean.a};
    }
  return half;
}

}  // namespace

std::vector<std::filesystem::path> NewestPictures(const std::filesystem::path& folder, std::size_t most) {
  using Options = std::filesystem::directory_options;
  std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> found;
  std::error_code fault;
  std::filesystem::recursive_directory_iterator file(folder, Options::skip_permission_denied, fault);
  for (; !fault && file != std::filesystem::recursive_directory_iterator(); file.increment(fault)) {
    std::error_code gone;
    const auto name = file->path().filename().string();
    if (name.starts_with('.')) {  // of programs, not of people
      file.disable_recursion_pending();
    } else if (IsPicture(name) && file->is_regular_file(gone)) {
      found.emplace_back(file->last_write_time(gone), file->path());
    }
  }
  std::ranges::sort(found, std::greater());
  found.resize(std::min(found.size(), most));
  std::vector<std::filesystem::path> newest;
  for (auto& [time, path] : found) newest.push_back(std::move(path));
  return newest;
}

std::optional<Image> ReadPhoto(const std::filesystem::path& file, int side, const framework::Dispatcher& game) {
  constexpr std::uintmax_t largest = 200 << 20;  // beyond that it is no photo
  std::error_code gone;
  if (std::filesystem::file_size(file, gone) > largest) return std::nullopt;
  try {
    const auto bytes = engine::ReadFile(file);
    if (!bytes) return std::nullopt;
    Image photo = Image::Decode(*bytes, side);
    while (std::min(photo.Width(), photo.Height()) >= 2 * side) photo = Half(photo);
    return Upright(photo, CameraNotes(*bytes).Side());
  } catch (const std::exception& fault) {  // damaged, or more than there is memory
    game.Post([line = fmt::format("{} cannot be shown: {}", file.string(), fault.what())] { engine::Log("{}", line); });
    return std::nullopt;
  }
}

}  // namespace game
