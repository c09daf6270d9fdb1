// The kernel's types by name, and the engine's words that this layer uses on every page.
#pragma once

#include <memory>

#include "engine/frame/Routine.h"
#include "engine/inject/Inject.h"
#include "engine/object/Event.h"

namespace engine {
class Assets;
class Clock;
class Component;
class ComponentTypes;
class Json;
class SceneObject;
class World;
}  // namespace engine

namespace framework {

using engine::Assets;
using engine::Component;
using engine::ComponentTypes;
using engine::Connection;
using engine::Context;
using engine::Event;
using engine::Inject;
using engine::Json;
using engine::Ref;
using engine::Routine;
using engine::SceneObject;
using engine::World;

class ContextRoot;
class CoroutineTask;
class GameApplication;
class IService;
class Module;
class ModuleContainer;
class ServiceResolver;
class TaskFactory;
class TaskQueue;

using TaskPtr = std::shared_ptr<CoroutineTask>;

}  // namespace framework
