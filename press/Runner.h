// Brings the shipped data up to date: runs the jobs whose results are neither in the data nor in the user's cache,
// which all working copies share, and only when all went well puts the results into the data.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "press/Press.h"

namespace press {

using Subject = std::vector<Job>(const std::filesystem::path& content);

struct Folders {
  std::filesystem::path content;
  std::filesystem::path data;
  std::filesystem::path cache = {};  // else the user's
};

// Answers what is wrong with the content; then the data is as it was. `say` hears of each job that is run.
std::vector<std::string> Press(const Folders& folders, const std::vector<std::function<Subject>>& subjects,
                               const std::function<void(const std::string& line)>& say);

}  // namespace press
