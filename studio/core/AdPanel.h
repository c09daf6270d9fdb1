// Draws the ads of development builds, which have none of their own: a short break that can be watched or skipped.
#pragma once

#include "engine/ui/Slider.h"
#include "framework/kernel/Views.h"
#include "framework/online/PluginStandIn.h"
#include "studio/Fwd.h"

namespace studio {

class AdPanel : public framework::MainView {
 public:
  Ref<SceneObject> panel;  // what comes and goes
  Ref<engine::Slider> bar;
  float length = 5;  // seconds
  FIELDS(AdPanel, panel, bar, length)
  OPERATIONS(AdPanel, Skip)

  void Skip() { End(false); }

 protected:
  void AddListeners() override;

 private:
  void Show(const framework::AdPanels::Reply& reply);
  void End(bool watched);

  Inject<framework::AdPanels> ads_;
  framework::AdPanels::Reply reply_;
  engine::TweenId time_ = 0;
  Connection asked_;
};

}  // namespace studio
