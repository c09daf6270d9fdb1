#include "game/shell/Widgets.h"

#include "studio/core/Resources.h"

namespace game {

void TextUnderLine::OnStart() {
  underlineText->text = "_";
  oneWidth_ = underlineText->PreferredWidth();
}

void TextUnderLine::OnLateUpdate(float) {
  const float width = originText->PreferredWidth();
  if (std::exchange(drawn_, width) == width || oneWidth_ <= 0) return;
  underlineText->text = std::string(static_cast<std::size_t>(std::max(1.f, std::nearbyint(width / oneWidth_))), '_');
}

void LogoLocation::OnStart() {
  GameView::OnStart();
  languages_ = chosen_->Connect(this, &LogoLocation::OnLocalize);
  OnLocalize();
}

void LogoLocation::OnLocalize() {
  const bool isChinese = texts_->Language().starts_with("language_zh");
  m_EnglishObj->SetActive(!isChinese);
  m_ChineseObj->SetActive(isChinese);
}

Routine Logo::LeadOn() {
  co_await engine::Seconds{sleepTime};
  if (!nextSceneName.empty())
    studio::ResourceManager::Of(GetWorld()).LoadScene(nextSceneName, engine::SceneMode::Single);
}

}  // namespace game
