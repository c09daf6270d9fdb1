// What development builds show in place of an ad, from the template "Debug/AdPanel": it can be watched or skipped.
#pragma once

#include <functional>
#include <string>

#include "engine/ui/Text.h"
#include "framework/kernel/Fwd.h"

namespace framework {

class AdPanel : public Component {
 public:
  using Reply = std::function<void(bool watched)>;

  Ref<engine::Text> place;
  Ref<SceneObject> mask, panel;
  FIELDS(AdPanel, place, mask, panel)
  void Watch() { Close(true); }
  void Skip() { Close(false); }
  OPERATIONS(AdPanel, Watch, Skip)

  void Ask(const std::string& location, Reply reply);
  bool IsOver() const { return !reply_; }  // it only moves out

 private:
  void Close(bool watched);
  Reply reply_;
};

void BindPluginStandIn(Context& main);

}  // namespace framework
