// Words of the layers below that this one uses on every page.
#pragma once

#include "studio/Fwd.h"

namespace game {

using engine::Component;
using engine::Connection;
using engine::Event;
using engine::Inject;
using engine::Ref;
using engine::Routine;
using engine::SceneObject;
using engine::World;

}  // namespace game
