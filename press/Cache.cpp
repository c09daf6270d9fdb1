#include "press/Cache.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>

namespace fs = std::filesystem;
using engine::Json;

namespace press {

namespace {

constexpr const char* listName = ".list";  // in each entry: its files
constexpr auto keptFor = std::chrono::days(30);

}  // namespace

Made Made::Find(const fs::path& folder) {
  Made made;
  for (const fs::path& file : FilesBelow(folder))
    made.files.push_back({file.lexically_relative(folder).generic_string(),
                          static_cast<std::int64_t>(fs::file_size(file)),
                          fs::last_write_time(file).time_since_epoch().count()});
  return made;
}

Made Made::Read(const Json& list) {
  Made made;
  for (const Json& file : list.Items())
    if (const auto& parts = file.Items(); parts.size() == 3)
      made.files.push_back({parts[0].AsText(), parts[1].AsInteger(), parts[2].AsInteger()});
  return made;
}

Json Made::Write() const {
  std::vector<Json> list;
  for (const File& file : files) list.push_back(Json::MakeList({file.place, file.size, file.time}));
  return Json::MakeList(std::move(list));
}

bool Made::LiesIn(const fs::path& folder) const {
  return std::all_of(files.begin(), files.end(), [&](const File& file) {
    std::error_code missing;
    const auto size = fs::file_size(folder / file.place, missing);
    if (missing || size != static_cast<std::uintmax_t>(file.size)) return false;
    return fs::last_write_time(folder / file.place, missing).time_since_epoch().count() == file.time;
  });
}

Json ReadRecord(const fs::path& file) {
  try {
    return fs::exists(file) ? Json::Parse(ReadFile(file)) : Json();
  } catch (const Json::Fault&) {
    return {};
  }
}

Cache::Cache(fs::path folder) : folder_(std::move(folder)) {
  fs::create_directories(folder_);
}

std::optional<Made> Cache::Find(const Job& job) const {
  const fs::path entry = Entry(job);
  if (!fs::exists(entry)) return {};
  const Json list = ReadRecord(entry / listName);
  const Made made = Made::Read(list);
  if (list.IsList() && made.LiesIn(entry)) {
    fs::last_write_time(entry, fs::file_time_type::clock::now());
    return made;
  }
  fs::remove_all(entry);  // files are lost when the power fails soon after they were written
  return {};
}

Made Cache::Make(const Job& job) const {
  static std::atomic<int> count = 0;
  const fs::path draft = folder_ / (".new-" + std::to_string(getpid()) + "-" + std::to_string(++count));
  fs::create_directories(draft);
  try {
    job.make(draft);
    const Made made = Made::Find(draft);
    // The data shares these files by hard links: who edits one there would change it here.
    for (const auto& file : made.files)
      fs::permissions(draft / file.place, fs::perms::owner_read | fs::perms::group_read | fs::perms::others_read);
    WriteFile(draft / listName, made.Write().Write());
    std::error_code taken;
    fs::rename(draft, Entry(job), taken);
    if (!taken) return made;
  } catch (...) {
    fs::remove_all(draft);
    throw;
  }
  fs::remove_all(draft);
  if (const auto made = Find(job)) return *made;  // another press was quicker
  throw Fault(Entry(job), 0, "cannot be written");
}

void Cache::ForgetOldEntries() const {
  for (const fs::directory_entry& entry : fs::directory_iterator(folder_))
    if (fs::file_time_type::clock::now() - entry.last_write_time() > keptFor) fs::remove_all(entry);
}

}  // namespace press
