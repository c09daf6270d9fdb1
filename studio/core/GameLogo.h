// The game's logo in the writing of the player's device.
#pragma once

#include "engine/device/Device.h"
#include "engine/ui/Picture.h"
#include "framework/kernel/Views.h"

namespace studio {

class GameLogoUILocalize : public framework::MainView {
 public:
  FIELDS(GameLogoUILocalize, m_Image, m_English, m_Chinese)

 protected:
  void OnStart() override {
    MainView::OnStart();
    if (m_Image) m_Image->sprite = device_->LanguageTag().starts_with("zh") ? m_Chinese : m_English;
  }

 private:
  engine::Ref<engine::Picture> m_Image;
  std::shared_ptr<engine::Sprite> m_English, m_Chinese;
  engine::Inject<engine::Device> device_;
};

}  // namespace studio
