#include "engine/frame/World.h"
#include "engine/ui/UiTweens.h"
#include "game/fashionshow/runway/ShowScene.h"
#include "game/story/Dialog.h"
#include "game/story/DressChoice.h"
#include "game/story/Story.h"

namespace game {

using engine::Seconds;

// The opening: five minutes on somebody else's runway. The parts of its story are rows of content; here is what happens
// between the words. The show itself is that of every other evening.
class FtueStageOneSceneMgr : public TShowSceneManager {
 public:
  std::shared_ptr<StoryBook> story;
  Ref<FtueStageOneChangeDress> m_changeDressControl;
  std::vector<Ref<SceneObject>> settings;  // each with a camera of its own
  Ref<SceneObject> wipe;                   // passes over the screen from one to the next
  FIELDS_AFTER(TShowSceneManager, FtueStageOneSceneMgr, story, m_changeDressControl, settings, wipe)

 protected:
  void OnLoadingFinished() override {
    HeroineSceneBase::OnLoadingFinished();
    m_changeDressControl->GenerateRole();
    StartRoutine(StartDialog1());
  }

  // Whether she collects her coins or only closes the board: the story goes on.
  void OnPopupClose(const std::string& key) override {
    if (key == "RankPopup") m_showIsComplete = true;
    if (key == "ShowScorePopup") TShowSceneManager::OnPopupClose(key);
  }

 private:
  using Step = Routine (FtueStageOneSceneMgr::*)();

  Routine StartDialog1() {
    constexpr std::pair<std::string_view, Step> steps[] = {
        {"ShowDressModelSelect", &FtueStageOneSceneMgr::ShowDressModelSelect},
        {"StartTShow", &FtueStageOneSceneMgr::StartTShow},
        {"ShowSelectDressDialog", &FtueStageOneSceneMgr::ShowSelectDressDialog},
        {"ContinueTShow", &FtueStageOneSceneMgr::ContinueTShow},
        {"EnterToMap", &FtueStageOneSceneMgr::EnterToMap},
    };
    for (const StoryPart& part : story->parts) {
      if (!part.setting.empty()) co_await GoTo(part.setting);
      const auto step = std::ranges::find(steps, part.name, &std::pair<std::string_view, Step>::first);
      if (step != std::end(steps)) co_await (this->*step->second)();
      if (!part.lines.empty()) co_await TellStory(GetWorld(), part);
    }
  }

  Routine GoTo(std::string name) {
    constexpr float half = 0.4f;
    const float width = wipe->Parent()->GetPane()->Size().x + 200;
    engine::Pane& cloth = *wipe->GetPane();
    cloth.SetAnchoredPosition({-width, 0});
    wipe->SetActive(true);
    GetWorld().tweens.MoveAnchored(*wipe, {0, 0}, half).Easing(engine::Ease::SineInOut);
    co_await Seconds{half};
    for (const Ref<SceneObject>& setting : settings) setting->SetActive(setting->Name() == name);
    GetWorld().tweens.MoveAnchored(*wipe, {width, 0}, half).Easing(engine::Ease::SineInOut);
    co_await Seconds{half};
    wipe->SetActive(false);
  }

  Routine ShowDressModelSelect() { return m_changeDressControl->ChooseDress(); }
  Routine ShowSelectDressDialog() { return m_changeDressControl->ChooseDesign(); }

  void BeginShow() {
    ShowData_->isStory = true;
    ShowData_->models = {m_changeDressControl->ModelData()};
    characterControl->ModlesStart();
  }

  // It is cut short when Imani turns to go: nobody takes pictures any more.
  Routine StartTShow() {
    SceneObject& photos = characterControl->m_TakePhotoButton->Object();
    photos.transform.SetLocalScale(glm::vec3(0));
    bool isOver = false;
    const Connection leaves = characterControl->LastModelLeaves.Connect(this, [&isOver] { isOver = true; });
    BeginShow();
    co_await engine::Until{[&isOver] { return isOver; }};
    audio->PlaySound("sfx/tshow_Cheer", false);
    co_await Seconds{2};
    characterControl->DestroyAllMoveUnit();
    characterControl->Object().SetActive(false);
    photos.transform.SetLocalScale(glm::vec3(1));
  }

  Routine ContinueTShow() {
    m_showIsComplete = false;
    characterControl->Object().SetActive(true);
    BeginShow();
    co_await engine::Until{[this] { return m_showIsComplete; }};
    co_await Seconds{1};
  }

  Routine EnterToMap() {
    recordStateModel->SetFTUEStep(FTUEStep::Map_Ribbon);
    co_await Seconds{0.5f};
    m_MainController->EnterScene(PavoSceneID::Map);
  }

  Inject<TShowData> ShowData_;
  bool m_showIsComplete = false;
};

void AddOpening(World& world) {
  world.types.Add<FtueStageOneChangeDress, FtueStageOneSceneMgr>();
}

}  // namespace game
