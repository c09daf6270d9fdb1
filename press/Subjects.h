// What the press makes, subject by subject.
#pragma once

#include "press/Runner.h"

namespace press {

// Each is defined in the file or folder of its name.
// One a line, so that new ones do not meet.
// clang-format off
Subject ArtJobs,
    CastJobs,
    ClipJobs,
    DatabaseJobs,
    FontJobs,
    GoodsJobs,
    PlainJobs,
    SoundJobs;

inline const std::vector<std::function<Subject>> allSubjects = {
    ArtJobs,
    CastJobs,
    ClipJobs,
    DatabaseJobs,
    FontJobs,
    GoodsJobs,
    PlainJobs,
    SoundJobs,
};
// clang-format on

}  // namespace press
