// The press turns content/ into the data that the game ships. Each subject (art, sound, people, ...) lists its
// jobs; a job is run only if nothing equal was ever made on this machine.
#pragma once

#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Digest.h"
#include "engine/data/Json.h"

namespace press {

// What a job is made from, as one short text: equal digests, equal results.
class Digest : public engine::Digest {
 public:
  Digest& Add(std::string_view bytes) {
    engine::Digest::Add(bytes);
    return *this;
  }
  Digest& AddFile(const std::filesystem::path& file);  // reads a file again only after it changed
};

struct Job {
  std::string name;  // shown while it is made
  Digest key;        // all that goes into it: files, settings and the recipe
  // Writes its files below the folder, each at its place in the shipped data.
  std::function<void(const std::filesystem::path& folder)> make;
  double seconds = 0;  // about how long it takes: the longest begin first
};

// Content that cannot be pressed. The line is 0 where there is none.
struct Fault : std::runtime_error {
  Fault(const std::filesystem::path& file, int line, const std::string& what);
};

std::string ReadFile(const std::filesystem::path& file);
engine::Json ReadJson(const std::filesystem::path& file);
// Makes the folders it needs. It does not wait for the disk: what a power cut takes is pressed again.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);

// All files in a folder and the folders in it, in order, but for hidden ones. None if there is no such folder.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder);

// Jobs that ship a file as it is, the second after a look at its form, and a text that stood when the jobs were listed.
Job CopyJob(const std::filesystem::path& file, const std::string& place);
Job JsonJob(const std::filesystem::path& file, const std::string& place);
Job TextJob(const std::string& place, const std::string& text);

}  // namespace press
