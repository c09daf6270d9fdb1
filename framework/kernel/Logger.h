// The framework's log. Lines carry a module, the name of a subsystem, and each module lets pass what is at or above its
// threshold; Config/logger sets them. There is one a process, like the engine's log that it writes to.
//
//   CoreLogger::LogWarning("Tasks", "{} is late", name);
#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Clock;
}

namespace framework {

namespace CoreLogger {

enum Severity { Trace = 100, Info = 200, Debug = 300, Notice = 400, Warning = 500, Error = 600, Critical = 700 };
Severity ParseSeverity(std::string_view text);  // unknown words mean Trace

void SetEnabled(bool enabled);  // switches Info and Debug, whatever the thresholds say

// Modules that were never registered log under their name with the threshold of "Default".
inline constexpr std::string_view defaultModule = "Default";
void RegisterModule(std::string_view name);
void RegisterModule(std::string_view name, int defaultThreshold);  // which a known module does not take
std::vector<std::string> Modules();                                // in order of registration
int GetThreshold(std::string_view module);
void SetThreshold(std::string_view module, int threshold);  // registers the module if need be

// Where lines go that pass.
using Provider = std::function<void(Severity, std::string_view module, const std::string& message)>;
void SetProvider(Provider provider);
// To the engine's log, with the game time of the frame; without a clock it says 0.
Provider EngineLoggerProvider(const engine::Clock* clock = nullptr);

bool Passes(Severity severity, std::string_view module);
void Write(Severity severity, std::string_view module, const std::string& message);

template <Severity severity>
struct Level {
  template <class... Args>
  void operator()(std::string_view module, fmt::format_string<Args...> format, Args&&... args) const {
    if (Passes(severity, module)) Write(severity, module, fmt::format(format, std::forward<Args>(args)...));
  }
};
inline constexpr Level<Trace> LogTrace;
inline constexpr Level<Info> LogInfo;
inline constexpr Level<Debug> LogDebug;
inline constexpr Level<Notice> LogNotice;
inline constexpr Level<Warning> LogWarning;
inline constexpr Level<Error> LogError;
inline constexpr Level<Critical> LogCritical;

// For who does not know beforehand how bad it is: as an error, a warning or for debugging.
void Log(int severity, std::string_view module, const std::string& message);
void Log(std::string_view module, const std::exception& fault);

}  // namespace CoreLogger

namespace LoggerModules {

inline constexpr std::string_view SceneManager = "SceneManager", SocialServices = "SocialServices",
                                  AssetManager = "AssetManager", GameApplication = "GameApplication", Tasks = "Tasks",
                                  InputSystem = "InputSystem";
void Register();

}  // namespace LoggerModules

namespace Debugger {

// For what must hold whatever the player or the data do: logs the message and throws it.
void Assert(bool condition, const std::string& message);

}  // namespace Debugger

}  // namespace framework
