// What goes wrong while the game loads, for developers: warnings and errors with their seconds, in pages, on the
// template "Debug/DebugLoadingCanvas". It stays for the whole run.
#pragma once

#include <deque>

#include "engine/device/Log.h"
#include "engine/object/ComponentTypes.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "framework/kernel/Fwd.h"

namespace engine {
class Toggle;
}

namespace framework {

class DebugLoadingView : public Component {
 public:
  static constexpr int MAX_PAGES = 8;

  int maxLines = 100;  // one more begins a new page
  Ref<engine::Text> text, currentPageText, extraInfoText;
  Ref<SceneObject> debugPanel, pageLeft, pageRight;
  Ref<engine::ScrollView> scrollRect;
  Ref<engine::InputField> filter;
  Ref<engine::Toggle> ColorFilter, ScrollLockActive;  // mark what is found among the rest; stay at the first line
  FIELDS(DebugLoadingView, maxLines, text, currentPageText, extraInfoText, debugPanel, pageLeft, pageRight, scrollRect,
         filter, ColorFilter, ScrollLockActive)

  void SetText(const std::string& line) { AppendLine(line, {}); }
  void SetWarning(const std::string& line);
  void SetError(const std::string& line);
  void SetExtraLoadingInfo(const std::string& info);  // shown with the seconds since

  void ToggleLogPanel();
  void PageLeft();
  void PageRight();
  void UpdateFilter();
  void ResetDebug();     // the seconds begin anew, on a new page
  void LoadInitScene();  // the game starts again
  OPERATIONS(DebugLoadingView, ToggleLogPanel, PageLeft, PageRight, UpdateFilter, ResetDebug, LoadInitScene)

 protected:
  void OnCreate() override;
  void OnStart() override;

 private:
  using Lines = std::vector<std::string>;

  void MessageLogged(engine::LogLevel level, const std::string& message);
  void AppendLine(const std::string& line, const engine::Color& color);
  void AddPage();
  void SetCurrentPage(int index);
  Routine UpdateText();
  void ShowLines();
  std::string Found(const std::string& wanted) const;

  std::deque<Lines> pages_;
  int currentPage_ = 0;
  bool isPaging_ = false, refreshText_ = true;  // an older page stays in sight while lines come in
  Lines filtered_;                              // the newest page as it was when the search began
  double firstLog_ = 0, firstExtraInfo_ = 0;
  std::string extraInfo_;
  Connection logged_, searches_, scenes_;
};

}  // namespace framework
