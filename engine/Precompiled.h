// What nearly every file of the engine includes anyway, compiled once.
#pragma once

#include <algorithm>
#include <cassert>
#include <functional>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>
