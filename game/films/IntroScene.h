// The story so far as a film: one city, one needle, one dream. It is watched from the list of films and ends on the
// map.
#pragma once

#include "game/films/Film.h"
#include "game/foundation/SceneBase.h"

namespace game {

class GameIntroSceneManager : public GameGenericSceneBase {
 public:
  Ref<engine::CanvasGroup> m_CanvasGroup;  // the closing words
  Ref<Film> m_InTroUI;
  FIELDS_AFTER(GameGenericSceneBase, GameIntroSceneManager, m_CanvasGroup, m_InTroUI)

 protected:
  void initScene() override;
  void OnLoadingFinished() override;

 private:
  Routine PlayIntro();
};

}  // namespace game
