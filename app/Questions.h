// What scripts may name and ask besides what the engine knows: see engine/run/PlayScript.h.
#pragma once

#include <string>

namespace engine {
class Application;
class Json;
}  // namespace engine

namespace app {

std::string ValueAt(const engine::Json& record, const std::string& path);  // dresses/0/name: lists count from 0

void AnswerScript(engine::Application& application);

}  // namespace app
