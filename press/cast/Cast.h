// The people of the game: figures, hair, clothes and shoes, from the recipes in content/cast.
#pragma once

#include <filesystem>
#include <vector>

#include "press/Press.h"

namespace press {

std::vector<Job> CastJobs(const std::filesystem::path& content);

}  // namespace press
