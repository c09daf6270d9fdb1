// What was pressed once on this machine. All working copies share it, at the same time: each result lies in a folder
// of its own, named by its key, that appears at once and whole.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/data/Json.h"
#include "press/Press.h"

namespace press {

// The files that a job made, with their sizes and times: by these one sees whether they are still the same.
struct Made {
  struct File {
    std::string place;
    std::int64_t size, time;
  };
  std::vector<File> files;

  static Made Find(const std::filesystem::path& folder);
  static Made Read(const engine::Json& list);
  engine::Json Write() const;

  bool LiesIn(const std::filesystem::path& folder) const;
};

class Cache {
 public:
  explicit Cache(std::filesystem::path folder);

  std::filesystem::path Entry(const Job& job) const { return folder_ / job.key.Text(); }
  std::optional<Made> Find(const Job& job) const;
  Made Make(const Job& job) const;  // passes on what the job throws

  void ForgetOldEntries() const;

 private:
  std::filesystem::path folder_;
};

engine::Json ReadRecord(const std::filesystem::path& file);  // null if there is none or it is damaged

}  // namespace press
