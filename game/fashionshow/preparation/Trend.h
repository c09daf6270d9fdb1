// The panel that says what is in fashion at the show, with a tick on all that the player has met. It is small and out
// of the way, or large in front of everything else, until the player closes it or five seconds have passed.
#pragma once

#include "game/foundation/Signals.h"
#include "game/looks/Portraits.h"
#include "studio/core/Buttons.h"
#include "studio/design/DesignConfig.h"
#include "studio/design/Fabrics.h"

namespace game {

class FashionTrendyUI : public studio::PavoUINormalButton {
 public:
  Ref<SceneObject> m_blcakMask, m_closeBtn;  // there while it is large
  Ref<SceneObject> m_scaleParent;            // what moves
  Ref<SceneObject> m_trendy;                 // a row for each part of the trend, with an icon and a tick
  FIELDS_AFTER(PavoUINormalButton, FashionTrendyUI, m_blcakMask, m_closeBtn, m_scaleParent, m_trendy)

  bool m_autoClose = true;                     // else it stays large
  std::function<void()> onAutoSkipFTUETrendy;  // once, when it has closed by itself

  void SetTrendyData(const FashionShowData& show);
  void SetScaleParentToRight();  // small
  void SetScaleParentToLeft();   // large
  void PlayAnimationToRight();
  void PlayAnimationToLeft();

 protected:
  void OnClick() override;

 private:
  enum class Size { Small, Large };
  void Move(Size size, float seconds);
  void ShowRow(const char* name, const std::string& icon, const std::string& text, bool isMet) const;
  Routine AutoClose();

  Inject<studio::DIYConfigData> config_;
  Inject<studio::DIYFrabicConfig> fabrics_;
  Inject<studio::PavoAssetControl> assets_;
  Inject<studio::PavoLocalization> texts_;
  Inject<ChallengCharacterImageGraber> portraits_;
  Inject<GameRecordStateModel> record_;
  Inject<GameDDNASingle> report_;
  bool m_showState = false;  // large
  engine::Running closing_;
};

}  // namespace game
