// An empty folder that goes with the test. As the first member it also outlives what is written at the very end.
#pragma once

#include "engine/device/Files.h"

using engine::TemporaryFolder;
