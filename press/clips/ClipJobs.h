// The movements of the figures: the texts in content/clips, solved to bones and written for the engine.
#pragma once

#include <filesystem>
#include <vector>

#include "press/Press.h"

namespace press {

// One job for all clips, since they share their poses.
std::vector<Job> ClipJobs(const std::filesystem::path& content);

std::vector<std::filesystem::path> ClipTexts(const std::filesystem::path& content);

}  // namespace press
