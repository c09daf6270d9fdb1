#include "engine/device/LateFiles.h"

#include "engine/device/Log.h"

namespace engine {

LateFiles::~LateFiles() {
  StoreAgain();
  for (const auto& [file, bytes] : waiting_) Error("{} is lost: the disk takes nothing", file.string());
}

void LateFiles::Write(const std::filesystem::path& file, std::string bytes) {
  waiting_[file] = std::move(bytes);
  StoreAgain();
  if (!IsStored()) Warn("{} waits for the disk to take it", file.string());
}

std::optional<std::string> LateFiles::Read(const std::filesystem::path& file) const {
  const auto found = waiting_.find(file);
  return found == waiting_.end() ? ReadFile(file) : found->second;
}

void LateFiles::Remove(const std::filesystem::path& file) {
  std::error_code missing;
  std::filesystem::remove(file, missing);
  waiting_.erase(file);
}

void LateFiles::StoreAgain() {
  try {
    for (; !waiting_.empty(); waiting_.erase(waiting_.begin()))
      WriteFile(waiting_.begin()->first, waiting_.begin()->second);
  } catch (const std::system_error&) {  // told already
  }
}

}  // namespace engine
