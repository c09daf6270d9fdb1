#include "engine/frame/World.h"
#include "game/fashionshow/preparation/Casting.h"
#include "game/fashionshow/preparation/DesignScene.h"
#include "game/foundation/HandTips.h"
#include "game/story/Guide.h"
#include "game/story/Story.h"

namespace game {

using engine::Seconds;

// Before the first two shows: what the trend is, and where a garment is designed. It ends the guide.
class PreparationGuide : public StoryGuide {
 public:
  Ref<FashionTrendyUI> trend;
  Ref<SceneObject> m_HomeBtnObj;
  FIELDS_AFTER(StoryGuide, PreparationGuide, trend, m_HomeBtnObj)

 protected:
  void OnStart() override {
    StoryGuide::OnStart();
    if (Step() <= FTUEStep::FashionShow) m_HomeBtnObj->SetActive(false);
  }

  Routine Lead() override {
    if (Step() == FTUEStep::Preparation_001 && !record->FTUEData().isTrendyDDNA)
      co_await ShowDialogTrendyStoryFlew_FTUE();
    if (Step() == FTUEStep::Preparation_002) co_await StartShowFlowStep_SecondChooseFTUE();
  }

 private:
  Routine ShowDialogTrendyStoryFlew_FTUE() {
    trend->SetScaleParentToRight();
    co_await Tell("ShowFriendDialog");
    trend->m_autoClose = false;
    trend->PlayAnimationToLeft();
    co_await Tell("ShowMySelfDialog4");
    co_await Tell("ShowFriendDialog1");
    trend->m_autoClose = true;
  }

  // At the bonus, for a while; then she knows all that there is to know.
  Routine StartShowFlowStep_SecondChooseFTUE() {
    constexpr float patience = 9;
    co_await engine::Until{[this] { return !FindButton("CloseTrendPop"); }};
    co_await Seconds{1};
    const FashionShow show = record->CurFashionShowData();
    for (GotoDIYButton* button : GetWorld().FindAll<GotoDIYButton>()) {
      if (!show || !IsBonusSlot(*show, button->m_index)) continue;
      GameHandTipManage::Create(GetWorld()).Show(button->Object());
      Finish();
      co_await Seconds{patience};
      GameHandTipManage::Create(GetWorld()).Hide();
      co_return;
    }
    Finish();
  }

  void Finish() {
    record->SetFTUEStep(FTUEStep::Finished);
    if (!globalRecord->FirstTimeFlowOver()) globalRecord->SetFirstTimeFlowOver(true);
  }

  Inject<studio::PavoGlobalRecordModel> globalRecord;
};

void AddPreparationGuide(World& world) {
  world.types.Add<PreparationGuide>();
}

}  // namespace game
