#include "framework/kernel/Logger.h"

#include <stdexcept>

#include "engine/data/OrderedMap.h"
#include "engine/device/Log.h"
#include "engine/frame/Clock.h"

namespace framework {

namespace CoreLogger {
namespace {

constexpr std::pair<std::string_view, Severity> severities[] = {
    {"Trace", Trace},     {"Info", Info},   {"Debug", Debug},       {"Notice", Notice},
    {"Warning", Warning}, {"Error", Error}, {"Critical", Critical},
};

struct State {
  bool enabled = false;
  engine::OrderedMap<std::string, int> thresholds{{std::string(defaultModule), 0}};
  Provider provider = EngineLoggerProvider();
};
State& TheState() {
  static State& state = *new State;  // never freed: what ends last may still log
  return state;
}

engine::LogLevel EngineLevel(Severity severity) {
  if (severity >= Error) return engine::LogLevel::Error;
  return severity >= Warning ? engine::LogLevel::Warning : engine::LogLevel::Message;
}

}  // namespace

Severity ParseSeverity(std::string_view text) {
  for (const auto& [name, severity] : severities)
    if (name == text) return severity;
  return Trace;
}

void SetEnabled(bool enabled) {
  TheState().enabled = enabled;
}

void RegisterModule(std::string_view name) {
  auto& thresholds = TheState().thresholds;
  if (!thresholds.Has(std::string(name))) thresholds[std::string(name)] = GetThreshold(defaultModule);
}

void RegisterModule(std::string_view name, int defaultThreshold) {
  if (!TheState().thresholds.Has(std::string(name))) SetThreshold(name, defaultThreshold);
}

std::vector<std::string> Modules() {
  std::vector<std::string> names;
  for (const auto& [name, threshold] : TheState().thresholds) names.push_back(name);
  return names;
}

int GetThreshold(std::string_view module) {
  const auto& thresholds = TheState().thresholds;
  const int* own = thresholds.Find(std::string(module));
  return own ? *own : *thresholds.Find(std::string(defaultModule));
}

void SetThreshold(std::string_view module, int threshold) {
  TheState().thresholds[std::string(module)] = threshold;
}

void SetProvider(Provider provider) {
  TheState().provider = std::move(provider);
}

Provider EngineLoggerProvider(const engine::Clock* clock) {
  return [clock](Severity severity, std::string_view module, const std::string& message) {
    const auto name = std::ranges::find(severities, severity, &std::pair<std::string_view, Severity>::second)->first;
    engine::WriteLog(EngineLevel(severity), fmt::format("{:.7g}:{}:                  {}:{}",
                                                        clock ? clock->Time() : 0.0, name, module, message));
  };
}

bool Passes(Severity severity, std::string_view module) {
  if (severity == Trace) return true;
  if ((severity == Info || severity == Debug) && !TheState().enabled) return false;
  return GetThreshold(module) <= severity;
}

void Write(Severity severity, std::string_view module, const std::string& message) {
  TheState().provider(severity, module, message);
}

void Log(int severity, std::string_view module, const std::string& message) {
  if (severity >= Error) return LogError(module, "{}", message);
  severity >= Warning ? LogWarning(module, "{}", message) : LogDebug(module, "{}", message);
}

void Log(std::string_view module, const std::exception& fault) {
  LogError(module, "{}", fault.what());
}

}  // namespace CoreLogger

void LoggerModules::Register() {
  for (const std::string_view module :
       {SceneManager, SocialServices, AssetManager, GameApplication, Tasks, InputSystem})
    CoreLogger::RegisterModule(module);
}

void Debugger::Assert(bool condition, const std::string& message) {
  if (condition) return;
  CoreLogger::LogError(CoreLogger::defaultModule, "{}", message);
  throw std::logic_error(message);
}

}  // namespace framework
