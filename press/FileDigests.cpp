#include "press/FileDigests.h"

#include <sys/stat.h>

#include <ctime>
#include <map>
#include <mutex>

#include "press/Press.h"

namespace fs = std::filesystem;

namespace press {

namespace {

struct Known {
  std::string stamp;
  std::string digest;
  bool asked = false;  // since the start of this process
};

std::mutex door;
std::map<std::string, Known> knownFiles;

struct Stamp {
  std::string text;
  bool settled = false;
};

// All that changes when a file is written, replaced or moved.
Stamp Look(const fs::path& file) {
  struct stat look = {};
  if (stat(file.c_str(), &look) != 0) throw Fault(file, 0, "cannot be read");
  Stamp stamp;
  for (const auto part : {static_cast<long>(look.st_size), static_cast<long>(look.st_ino), look.st_mtim.tv_sec,
                          look.st_mtim.tv_nsec, look.st_ctim.tv_sec, look.st_ctim.tv_nsec})
    stamp.text += std::to_string(part) + ' ';
  // A file written just now may be written again within the same tick of its clock.
  stamp.settled = std::time(nullptr) - look.st_ctim.tv_sec > 1;
  return stamp;
}

}  // namespace

std::string FileDigest(const fs::path& file) {
  const std::string name = fs::absolute(file).string();
  const Stamp stamp = Look(file);
  {
    const std::lock_guard lock(door);
    if (const auto found = knownFiles.find(name); found != knownFiles.end() && found->second.stamp == stamp.text) {
      found->second.asked = true;
      return found->second.digest;
    }
  }
  const std::string digest = Digest().Add(ReadFile(file)).Text();
  const std::lock_guard lock(door);
  if (stamp.settled) knownFiles[name] = {stamp.text, digest, true};
  return digest;
}

engine::Json KnownFileDigests() {
  std::vector<engine::Json::Member> known;
  const std::lock_guard lock(door);
  for (const auto& [name, file] : knownFiles)
    if (file.asked) known.emplace_back(name, engine::Json::MakeList({file.stamp, file.digest}));
  return engine::Json::MakeObject(std::move(known));
}

void RecallFileDigests(const engine::Json& known) {
  const std::lock_guard lock(door);
  for (const auto& [name, file] : known.Members())
    if (file.Items().size() == 2)
      knownFiles.try_emplace(name, Known{file.Items()[0].AsText(), file.Items()[1].AsText()});
}

}  // namespace press
