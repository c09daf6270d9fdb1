// The press turns content/ into the data that the game ships. Each subject (art, sound, people, ...) lists its
// jobs; a job is run only if nothing equal was ever made on this machine.
#pragma once

#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace press {

// What a job is made from, as one short text: equal digests, equal results.
class Digest {
 public:
  Digest& Add(std::string_view bytes);
  Digest& AddFile(const std::filesystem::path& file);
  std::string Text() const { return text_; }

 private:
  std::string text_;
};

struct Job {
  std::string name;  // shown while it is made
  Digest key;        // all that goes into it: files, settings and the version of the recipe
  // Writes its files below the folder, each at its place in the shipped data.
  std::function<void(const std::filesystem::path& folder)> make;
};

// Content that cannot be pressed. The line is 0 where there is none.
struct Fault : std::runtime_error {
  Fault(const std::filesystem::path& file, int line, const std::string& what);
};

std::string ReadFile(const std::filesystem::path& file);

}  // namespace press
