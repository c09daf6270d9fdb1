#include "game/story/Story.h"
#include "engine/ui/Interface.h"
#include "game/story/Guide.h"
#include "tests/game/player_game.h"

namespace game {
namespace {

struct Lost {
  int show;  // the current one
  bool isRegistered, isDesigned, hasHouse;
  FTUEStep before, after;
};

TEST(Story, WhoeverQuitsFindsAStepThatLeadsOn) {
  using enum FTUEStep;
  constexpr Lost cases[] = {
      {1, false, false, false, Intro, Intro},
      {1, false, false, false, Map_Ribbon, Map_Ribbon},
      {1, false, false, false, Map_Orders, Map_ChooseShow},  // while the first order was being sewn
      {1, false, false, false, GoToFashionShow, Map_ChooseShow},
      {1, false, false, false, Map_NewStudio, Map_ChooseShow},  // while Ottoline talked
      {1, true, false, false, Map_Orders, Preparation_001},     // the garment was cut but never saved
      {1, true, true, false, Map_Orders, Map_Orders},
      {1, true, true, false, FashionShow, FashionShow},
      {2, false, false, false, Map_Orders, Map_NewStudio},
      {2, false, false, true, Map_NewStudio, Map_ChooseSecondShow},  // the house was bought
      {2, true, false, true, Map_ChooseSecondShow, Preparation_002},
      {3, false, false, true, Map_Orders, Finished},
      {3, false, false, true, Finished, Finished},
  };
  for (const Lost& lost : cases) {
    GameRecordData player;
    player.m_FTUEData.m_CurFTUEStep = lost.before;
    player.m_curFashionShowData = std::make_shared<FashionShowData>();
    FashionShowData& show = *player.m_curFashionShowData;
    show.m_fashionShowNumber = lost.show;
    show.m_isShowing = lost.isRegistered;
    show.m_customFashionCount = 1;
    show.m_diyList = {"diy_top_001"};
    if (lost.isDesigned) show.AddCustomFashionID("mine", 0, 0);
    player.m_makerDataList = {{.m_buildID = 2, .m_unlock = lost.hasHouse}};
    EXPECT_EQ(StepThatLeadsOn(player), lost.after)
        << "show " << lost.show << ", step " << static_cast<int>(lost.before);
  }
}

}  // namespace
}  // namespace game
