// What scripts may name and ask besides what the engine knows: see engine/run/PlayScript.h.
#pragma once

namespace engine {
class Application;
}

namespace app {

void AnswerScript(engine::Application& application);

}  // namespace app
