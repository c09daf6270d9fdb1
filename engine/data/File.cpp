#include "engine/data/File.h"

#include <fstream>

namespace engine {

std::string ReadFile(const std::filesystem::path& file) {
  std::ifstream in;
  if (std::filesystem::is_regular_file(file)) in.open(file, std::ios::binary | std::ios::ate);
  std::string bytes(in.is_open() ? static_cast<std::size_t>(in.tellg()) : 0, '\0');
  if (!in.is_open() || !in.seekg(0).read(bytes.data(), static_cast<std::streamsize>(bytes.size())))
    throw FileFault(file.string() + ": cannot be read");
  return bytes;
}

void WriteFile(const std::filesystem::path& file, std::string_view bytes) {
  std::ofstream out(file, std::ios::binary);
  out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  if (!out.flush()) throw FileFault(file.string() + ": cannot be written");
}

}  // namespace engine
