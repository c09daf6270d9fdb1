#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

struct FileFault : std::runtime_error {
  using runtime_error::runtime_error;
};

std::string ReadFile(const std::filesystem::path& file);  // all of it; throws FileFault
void WriteFile(const std::filesystem::path& file, std::string_view bytes);

}  // namespace engine
