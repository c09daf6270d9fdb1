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
  if (waiting_.contains(file)) Warn("{} waits for the disk to take it", file.string());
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

// One that can never be stored, as where a folder has its name, keeps no other waiting.
void LateFiles::StoreAgain() {
  std::erase_if(waiting_, [](const auto& each) {
    try {
      WriteFile(each.first, each.second);
      return true;
    } catch (const std::system_error&) {  // told already
      return false;
    }
  });
}

}  // namespace engine
