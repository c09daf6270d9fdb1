// Digests of files, remembered with each file's size and time, so that a press with nothing to do reads no content.
// One for the whole process: a digest depends on nothing but the file.
#pragma once

#include <filesystem>
#include <string>

#include "engine/data/Json.h"

namespace press {

std::string FileDigest(const std::filesystem::path& file);  // throws Fault if it cannot be read

// What is known is kept between runs: those asked for since the start go out, older ones come in.
engine::Json KnownFileDigests();
void RecallFileDigests(const engine::Json& known);

}  // namespace press
