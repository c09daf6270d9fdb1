#include "engine/frame/World.h"
#include "game/fashionshow/preparation/Casting.h"
#include "game/fashionshow/preparation/DesignScene.h"
#include "game/fashionshow/preparation/Garments.h"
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

  std::span<const StoryPart> PartsAhead() const override {
    if (Step() == FTUEStep::Preparation_001) return story->Between("ShowFriendDialog", "ShowFriendDialog1");
    if (Step() == FTUEStep::Preparation_002) return story->Between("ShowBonusDialog", "ShowBonusDialog");
    return {};
  }

  Routine Lead() override {
    if (Step() == FTUEStep::Preparation_001)
      co_await (record->FTUEData().isTrendyDDNA ? ShowDialogStoryFlew_FTUE() : ShowDialogTrendyStoryFlew_FTUE());
    if (Step() == FTUEStep::Preparation_002) co_await StartShowFlowStep_SecondChooseFTUE();
  }

 private:
  // She has seen the trend, but nothing is designed yet.
  Routine ShowDialogStoryFlew_FTUE() { co_await Tell("ShowDialogStoryFlew"); }

  Routine ShowDialogTrendyStoryFlew_FTUE() {
    trend->SetScaleParentToRight();
    co_await Tell("ShowFriendDialog");
    trend->m_autoClose = false;
    trend->PlayAnimationToLeft();
    co_await Tell("ShowMySelfDialog4");
    co_await Tell("ShowFriendDialog1");
    trend->m_autoClose = true;
  }

  // At the bonus, while they talk about it; then she knows all that there is to know.
  Routine StartShowFlowStep_SecondChooseFTUE() {
    co_await engine::Until{[this] { return !FindButton("CloseTrendPop"); }};
    co_await Seconds{1};
    const GotoDIYButton* bonus = BonusButton();
    if (bonus) {
      co_await Tell("ShowBonusDialog", [hand = Ref(bonus->Object())](std::size_t, const PavoStoryDialogDataModel&) {
        if (!hand) return;
        GameHandTipManage& tip = GameHandTipManage::Create(hand->GetWorld());
        tip.Show(*hand);
        tip.GetTransform().SetLocalPosition({60, -20, 0});
      });
      GameHandTipManage::Create(GetWorld()).Hide();
    }
    record->FTUEData().m_sceneID = KindOf(bonus ? record->CurFashionShowData()->m_bonusDressID : "dress").designer;
    record->SetFTUEStep(FTUEStep::Finished);
    if (!globalRecord->FirstTimeFlowOver()) globalRecord->SetFirstTimeFlowOver(true);
  }

  GotoDIYButton* BonusButton() const {
    const FashionShow& show = record->CurFashionShowData();
    for (GotoDIYButton* button : GetWorld().FindAll<GotoDIYButton>())
      if (show && IsBonusSlot(*show, button->m_index)) return button;
    return nullptr;
  }

  Inject<studio::PavoGlobalRecordModel> globalRecord;
};

// Where models are hired, for the first time.
class HiringGuide : public StoryGuide {
 protected:
  std::span<const StoryPart> PartsAhead() const override {
    const FashionShow& show = record->CurFashionShowData();
    const bool isFirst = Step() == FTUEStep::FashionShow && show && show->m_characterModelDataDic.Size() == 0;
    return isFirst ? story->Between("ShowHireDialog", "ShowHireDialog") : std::span<const StoryPart>();
  }
  Routine Lead() override { co_await Tell(PartsAhead()); }
};

// On the runway, while the first garment of her own is shown: her friend calls from the side, until a photo is taken.
class RunwayGuide : public StoryGuide {
 protected:
  void AddListeners() override {
    StoryGuide::AddListeners();
    photos_ = buttonClicks->Connect(this, [this](studio::PavoUINormalButton& button) {
      if (IsTelling() && button.ButtonKey() == "TakePhoto")
        PavoStoryDialogManager::Create(GetWorld()).StopItemControl(EFtueStoryDialogType::Top);
    });
  }
  std::span<const StoryPart> PartsAhead() const override {
    return Step() == FTUEStep::FashionShow ? story->Between("ShowPhotoDialog", "ShowPhotoDialog")
                                           : std::span<const StoryPart>();
  }
  Routine Lead() override { co_await Tell(PartsAhead()); }

 private:
  Connection photos_;
};

void AddPreparationGuide(World& world) {
  world.types.Add<HiringGuide, PreparationGuide, RunwayGuide>();
}

}  // namespace game
