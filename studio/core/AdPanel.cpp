#include "studio/core/AdPanel.h"

#include "engine/frame/World.h"
#include "framework/scene/PopupMotion.h"

namespace studio {

void AdPanel::AddListeners() {
  asked_ =
      ads_->Asked.Connect(this, [this](const std::string&, const framework::AdPanels::Reply& reply) { Show(reply); });
}

void AdPanel::Show(const framework::AdPanels::Reply& reply) {
  reply_ = reply;
  framework::FadeIn(*panel);
  engine::Tweens& tweens = GetWorld().tweens;
  tweens.Cancel(time_);
  time_ = tweens.Run(bar->Object(), length, [this](float share) { bar->Set(share); }).InRealTime().Then([this] {
    End(true);
  });
}

void AdPanel::End(bool watched) {
  const auto reply = std::exchange(reply_, nullptr);
  if (!reply) return;
  GetWorld().tweens.Cancel(time_);
  framework::FadeOut(*panel);
  reply(watched);
}

}  // namespace studio
