#include "press/Press.h"

#include <algorithm>
#include <fstream>

#include "engine/device/Files.h"
#include "press/FileDigests.h"

namespace fs = std::filesystem;

namespace press {

Digest& Digest::AddFile(const fs::path& file) {
  return Add(FileDigest(file));
}

Fault::Fault(const fs::path& file, int line, const std::string& what)
    : std::runtime_error(file.string() + (line > 0 ? ":" + std::to_string(line) : "") + ": " + what) {}

std::string ReadFile(const fs::path& file) {
  if (auto bytes = engine::ReadFile(file)) return *std::move(bytes);
  throw Fault(file, 0, "cannot be read");
}

engine::Json ReadJson(const fs::path& file) {
  try {
    return engine::Json::Parse(ReadFile(file));
  } catch (const engine::Json::Fault& fault) {
    throw Fault(file, fault.line, fault.what());
  }
}

void WriteFile(const fs::path& file, std::string_view bytes) {
  fs::create_directories(file.parent_path());
  fs::remove(file);  // what lies there may be shared by links, and must not change for the others
  std::ofstream out(file, std::ios::binary);
  out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  if (!out.flush()) throw Fault(file, 0, "cannot be written");
}

std::vector<fs::path> FilesBelow(const fs::path& folder) {
  std::vector<fs::path> files;
  if (!fs::is_directory(folder)) return files;
  for (auto entry = fs::recursive_directory_iterator(folder); entry != fs::end(entry); ++entry) {
    const bool hidden = entry->path().filename().string().starts_with('.');
    if (entry->is_directory()) {
      if (hidden) entry.disable_recursion_pending();
    } else if (!hidden) {
      files.push_back(entry->path());
    }
  }
  std::sort(files.begin(), files.end());
  return files;
}

Job CopyJob(const fs::path& file, const std::string& place) {
  return {place, Digest().Add("copy").Add(place).AddFile(file),
          [=](const fs::path& folder) { WriteFile(folder / place, ReadFile(file)); }};
}

Job JsonJob(const fs::path& file, const std::string& place) {
  return {place, Digest().Add("json").Add(place).AddFile(file), [=](const fs::path& folder) {
            ReadJson(file);
            WriteFile(folder / place, ReadFile(file));
          }};
}

Job TextJob(const std::string& place, const std::string& text) {
  return {place, Digest().Add("text").Add(place).Add(text),
          [=](const fs::path& folder) { WriteFile(folder / place, text); }};
}

}  // namespace press
