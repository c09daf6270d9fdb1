#include "game/diy/Diy.h"

#include "engine/frame/World.h"
#include "game/diy/CutStep.h"
#include "game/diy/FabricStep.h"
#include "game/diy/SceneManager.h"
#include "game/diy/garment/PaintStep.h"
#include "game/diy/garment/PatternSteps.h"

namespace game {

using studio::DIYSceneType;
using studio::PavoSceneID;

void OpenDesigner(World& world, const std::string& garment, DesignFor purpose) {
  struct Kind {
    const char* word;
    DIYSceneType type;
    PavoSceneID scene;
  };
  constexpr Kind kinds[] = {{"top", DIYSceneType::Top, PavoSceneID::DIY_Top},
                            {"dress", DIYSceneType::Dress, PavoSceneID::DIY_Dress},
                            {"skirt", DIYSceneType::Skirt, PavoSceneID::DIY_Skirt},
                            {"bottom", DIYSceneType::Bottom, PavoSceneID::DIY_Bottom},
                            {"jacket", DIYSceneType::Jacket, PavoSceneID::DIY_Jacket}};
  const auto* kind =
      std::ranges::find_if(kinds, [&](const Kind& each) { return garment.find(each.word) != std::string::npos; });
  if (kind == std::end(kinds)) return engine::Warn("no designer for the garment \"{}\"", garment);

  engine::Context& game = *world.contexts.Find("game");
  const auto handover = game.Get<studio::PavoGlobalData>();
  const FashionShow show = game.Get<FashionShowDataManager>()->GetCurFashionShowData();
  handover->m_isFashionShowEnter = purpose == DesignFor::Show;
  handover->m_diySceneType = kind->type;
  handover->m_pavoSceneID = kind->scene;
  handover->m_curDesignFashionID = garment;
  handover->m_fashionShowNo = show ? show->m_fashionShowNumber : 0;
  game.Get<studio::PavoMainController>()->EnterScene(kind->scene);
}

void AddDiy(World& world) {
  world.types.Add<DIYCutUIScissor, DIYGuide, DIYSceneManager, DIYSceneTargetGroup, DIYStepCut, DIYStepDecoration,
                  DIYStepElementUIEditBox, DIYStepFarbic, DIYStepPaint, DIYStepPattern, DIYStepPatternCustom,
                  DIYStepSticker>();
  world.contexts.AddBinder("game", [](engine::Context& game) {
    game.BindShared<DIYDressToCameraPointConfig, DIYPatternTextureGenerateSignal>();
  });
}

}  // namespace game
