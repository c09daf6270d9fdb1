// Words of the layers below that this one uses on every page.
#pragma once

#include "framework/kernel/Fwd.h"

namespace studio {

using engine::Component;
using engine::Connection;
using engine::Context;
using engine::Event;
using engine::Inject;
using engine::Json;
using engine::Ref;
using engine::Routine;
using engine::SceneObject;
using engine::World;

}  // namespace studio
