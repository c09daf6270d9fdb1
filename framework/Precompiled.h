// What nearly every file of the framework includes anyway, compiled once.
#pragma once

#include <fmt/format.h>

#include "engine/Precompiled.h"
#include "engine/assets/Assets.h"
#include "engine/data/Record.h"
#include "engine/frame/World.h"
#include "engine/inject/Inject.h"
#include "engine/object/Component.h"
#include "engine/object/SceneObject.h"
