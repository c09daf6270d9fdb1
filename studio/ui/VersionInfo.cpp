#include "studio/ui/VersionInfo.h"

#include <cstdio>

#include "engine/assets/Assets.h"
#include "engine/data/Record.h"
#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"

namespace studio {
namespace {

// The device's time for one in UTC, both as "dd-MM-yyyy HH:mm".
std::string ToLocal(const std::string& utc, const engine::WallClock& clock) {
  int day = 0, month = 0, year = 0, hour = 0, minute = 0;
  if (std::sscanf(utc.c_str(), "%2d-%2d-%4d %2d:%2d", &day, &month, &year, &hour, &minute) != 5) {
    engine::Error("PavoVCSInfoDisplayer->InitDisplayContent: load time parse failed [{}]", utc);
    return "";
  }
  const auto local = clock.ToLocal(engine::DateTime::Of(year, month, day, hour, minute)).Fields();
  return fmt::format("{:02}-{:02}-{} {:02}:{:02}", local.day, local.month, local.year, local.hour, local.minute);
}

}  // namespace

void PavoVCSInfoDisplayer::OnUpdate(float) {
  const auto& touches = GetWorld().machine.input->Touches();
  if (touches.empty() || touches.front().phase != engine::TouchPhase::Began) return;
  TouchPosition(touches.front().position / GetWorld().interface->Window());
}

int PavoVCSInfoDisplayer::GetTouchPoint(glm::vec2 share) const {
  const auto part = [](float at, float edge, int low, int middle, int high) {
    if (at <= edge) return low;
    if (at >= 1 - edge) return high;
    return std::abs(at - 0.5f) <= edge / 2 ? middle : 0;
  };
  const int column = part(share.x, _detectBounds.x, 1, 2, 4), row = part(share.y, _detectBounds.y, 64, 32, 16);
  return column | row;
}

void PavoVCSInfoDisplayer::TouchPosition(glm::vec2 share) {
  if (_detectSequence.empty()) return;
  const double now = GetWorld().clock.Time();
  if (now - std::exchange(_lastMatchTime, now) > _detectTimeout) _matchQueue.clear();
  _matchQueue.push_back(GetTouchPoint(share));
  // A wrong tap may still belong to another beginning.
  while (!std::equal(_matchQueue.begin(), _matchQueue.end(), _detectSequence.begin()))
    _matchQueue.erase(_matchQueue.begin());
  if (_matchQueue.empty() || _matchQueue.size() < _detectSequence.size()) return;
  _matchQueue.clear();
  Toggle();
}

void PavoVCSInfoDisplayer::DisplayVCSInfo(bool display) {
  if (std::exchange(_shouldDisplay, display) == display || !_display) return;
  if (!_displayContent) _displayContent = ReadContent();
  _display->SetActive(display && !_displayContent->empty());
  _display->Find<engine::Text>(engine::Search::All)->text = *_displayContent;
}

std::string PavoVCSInfoDisplayer::ReadContent() const {
  const auto file = GetWorld().assets->ReadFile("streaming/pavo_vcsinfo.json");
  if (!file) {
    engine::Warn("PavoVCSInfoDisplayer->LoadVCSInfoAsync: load vcs info FAILED! [no file]");
    return "";
  }
  const auto info = engine::FromText<PavoVCSInfo>(*file).value_or(PavoVCSInfo{});
  return info.CommitId.empty()
             ? ""
             : fmt::format("{} [{}]", ToLocal(info.LoadTime, *GetWorld().machine.wallClock), info.CommitId);
}

}  // namespace studio
