// What the press makes, subject by subject.
#pragma once

#include "press/Runner.h"

namespace press {

// Each is defined in the file or folder of its name.
Subject ArtJobs, DatabaseJobs, FontJobs, PlainJobs, SoundJobs;

inline const std::vector<std::function<Subject>> allSubjects = {ArtJobs, DatabaseJobs, FontJobs, PlainJobs, SoundJobs};

}  // namespace press
