#include "game/fashionshow/runway/Runway.h"

#include "engine/frame/World.h"
#include "game/fashionshow/runway/Album.h"
#include "game/fashionshow/runway/CityName.h"
#include "game/fashionshow/runway/RankPopup.h"
#include "game/fashionshow/runway/ScorePopup.h"
#include "game/fashionshow/runway/ShowScene.h"

namespace game {

void AddRunway(World& world) {
  AddAlbum(world);
  world.types.Add<EarlyGuests, RankItemButton, RankPopupControl, RunwayAudience, ShowScorePopup, SlidingView,
                  TShowCharacterControl, TShowCityName, TShowSceneManager, TShowTakePhotoButton>();
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<ShowGuests, ShowJudge, TShowData, TShowPlayApplauseLoopSignal, TShowPlayStanbySignal,
                    TShowPlayTrophySignal>();
  });
}

}  // namespace game
