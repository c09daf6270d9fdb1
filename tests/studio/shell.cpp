#include "engine/sound/Sound.h"
#include "studio/Studio.h"
#include "studio/core/Buttons.h"
#include "studio/core/Localization.h"
#include "studio/core/SceneBase.h"
#include "studio/core/SceneSwitch.h"
#include "tests/framework/kernel_game.h"

namespace studio {
namespace {

using framework::Lines;

Lines diary;

struct NotedModule : PavoSceneModuleBase {
  void InitSignals() override { diary.push_back("module"); }
  void CleanSignals() override { diary.push_back("module gone"); }
};

struct NotedScene : PavoGenericSceneBase {
  FIELDS_AFTER(PavoGenericSceneBase, NotedScene)
  std::string Name() const { return engine::NameOf(SceneID()); }
  void initScene() override { diary.push_back(Name() + " stands"); }
  void OnLoadingStart(PavoSceneID next) override { diary.push_back(Name() + " is left for " + engine::NameOf(next)); }
  void cleanScene() override { diary.push_back(Name() + " clears up"); }
  void OnDestroy() override {
    diary.push_back(Name() + " is gone");
    PavoGenericSceneBase::OnDestroy();
  }
  void PlayStart() override {
    diary.push_back(Name() + (m_MainController->TouchEnable() ? " plays" : " plays without touch"));
  }
};

struct NotedPanel : PavoSceneTransitionBase {
  Routine TransitionInAsync() override {
    diary.push_back("panel in");
    co_await engine::Seconds{0.2f};
  }
  Routine TransitionOutAsync() override {
    diary.push_back("panel out");
    co_await engine::Seconds{0.2f};
  }
};

struct TestStart : PavoStartModule {
  void InitSceneModuleDatas() override {
    const auto module = MakeModule<PavoSceneModuleBase, NotedModule>;
    AddSceneModuleData({PavoSceneID::CoverPage, "Cover", module});
    AddSceneModuleData({PavoSceneID::Map, "Street", module});
    AddSceneModuleData({PavoSceneID::Intro, "Silent", module, {}, true});
    AddSceneModuleData({PavoSceneID::Shaping, "Unbuilt", module});
  }
};

class ShellTest : public framework::KernelGame {
 protected:
  ShellTest() {
    diary.clear();
    world.sound = &sound;
    AddStudio(world);
    world.types.Add<NotedPanel>("NotedPanel");
    world.types.Add<NotedScene>("NotedScene");
    world.types.Add<TestStart>("TestStart");
    for (const char* scene : {"Cover", "Street", "Silent"})
      Write(fmt::format("scenes/{}.json", scene), R"({"name": "Scene", "components": {"NotedScene": {}}})");
    Write("scenes/Empty.json", R"({"name": "Empty"})");
    Write("resources/GameStartModule.json", R"({"name": "Start", "components": {"TestStart": {}}})");
    Write("resources/PavoMainController.json", R"({"name": "Controller", "components": {"PavoMainController": {}}})");
    Write("resources/UI Scene Transition.json",
          R"({"name": "Switch", "components": {"PavoSceneSwitchControl": {}, "NotedPanel": {}}})");
    Start();
    Frames(40);
    diary.clear();
  }
  ~ShellTest() override { world.Clear(); }

  PavoMainController& Controller() { return *world.Find<PavoMainController>(); }

  engine::Sound sound{assets, engine::Sound::Output::Frames};
};

const Lines wholeSwitch{"CoverPage is left for Map",
                        "panel in",
                        "CoverPage clears up",
                        "CoverPage is gone",
                        "module gone",
                        "module",
                        "Map stands",
                        "panel out",
                        "Map plays"};

TEST_F(ShellTest, ASwitchGoesItsStepsInOrderAlsoWhenAskedTwiceOrPaused) {
  Controller().PauseGame();
  Controller().EnterScene(PavoSceneID::Map);
  Controller().EnterScene(PavoSceneID::Intro);
  Frames(5);
  EXPECT_FALSE(Controller().TouchEnable());
  Controller().EnterScene(PavoSceneID::Intro);
  Frames(40);
  EXPECT_EQ(diary, wholeSwitch);
  EXPECT_EQ(world.clock.Scale(), 1);
  EXPECT_FALSE(Controller().sceneSwitchControl);
}

TEST_F(ShellTest, NoSceneIsLeftForOneThatTheGameDoesNotHave) {
  for (const PavoSceneID id : {PavoSceneID::None, PavoSceneID::Shaping}) Controller().EnterScene(id);
  Frames(40);
  EXPECT_EQ(diary, Lines{});
  EXPECT_EQ(world.scenes.Current(), "Cover");
  EXPECT_TRUE(Controller().TouchEnable());
}

TEST_F(ShellTest, ASceneThatNeverReportsDoesNotHoldThePlayerForEver) {
  Controller().EnterScene(PavoSceneID::Intro);
  Frames(60);
  EXPECT_FALSE(Controller().TouchEnable());
  Frames(200);
  EXPECT_EQ(diary.back(), "Intro plays");
}

TEST_F(ShellTest, ASwitchThatIsCutOffAnywhereGivesTouchBackAndCanBeBegunAnew) {
  for (int frames = 1; frames < 24; frames += 2) {
    Controller().EnterScene(PavoSceneID::Map);
    Frames(frames);
    TouchBlock another = Controller().BlockTouch();
    if (auto* cut = Controller().sceneSwitchControl.Get()) cut->Object().Destroy();
    Frames(1);
    EXPECT_FALSE(Controller().TouchEnable());
    another.reset();
    EXPECT_TRUE(Controller().TouchEnable()) << frames;
    Controller().EnterScene(PavoSceneID::Map);
    Frames(40);
    EXPECT_EQ(diary.back(), "Map plays") << frames;
  }
}

TEST_F(ShellTest, ATriggerClicksTheButtonsOfExactlyThatIdOrKey) {
  const PavoUIButtonIDProperty identities[] = {PavoUIButtonID::Popup_Close, "claim", "Claim", PavoUIButtonID::None};
  for (const auto& identity : identities) world.AddObject("button").Add<PavoUINormalButton>().buttonId = identity;
  Context& game = *world.contexts.Find("game");
  std::vector<PavoUIButtonIDProperty> clicked;
  const Connection clicks = game.Get<PavoUIButtonClickSignal>()->Connect(
      [&](PavoUINormalButton& button) { clicked.push_back(button.buttonId); });
  const TouchBlock block = Controller().BlockTouch();
  for (PavoUINormalButton* button : world.FindAll<PavoUINormalButton>()) button->OnPointerClick({});
  EXPECT_TRUE(clicked.empty()) << "no finger counts while touch is off";
  for (const auto& identity : {identities[1], identities[0]})
    game.Get<PavoUIButtonTriggerClickSignal>()->Dispatch(identity);
  EXPECT_EQ(clicked, (std::vector{identities[1], identities[0]}));
}

struct LanguageCase {
  const char *table, *language, *key, *text;
};
constexpr const char* twoLanguages =
    "whatever,language_en,language_fr\nplay,Play,Jouer\nplay "
    "Mobile,Tap\nquiet,Quiet,\nshort,Short\ntwice,a,b\ntwice,c,d";

TEST_F(ShellTest, TextsFallBackInsteadOfVanishing) {
  const LanguageCase cases[] = {
      {twoLanguages, "language_fr", "play", "Jouer"},   // the row for phones has no French
      {twoLanguages, "language_en", "play", "Tap"},     //
      {twoLanguages, "language_fr", "short", "short"},  // not translated
      {twoLanguages, "language_fr", "twice", "d"},      // the later row
      {twoLanguages, "language_fr", "unknown", "unknown"},
      {twoLanguages, "language_ja", "quiet", "Quiet"},  // no such column: English
      {"KEY,language_de\nplay,Spielen", "language_fr", "play", "Spielen"},
      {"KEY\n", "language_fr", "play", "Au jeu"},  // no table: the language's own file
      {"", "language_ko", "play", "play"},
  };
  Write("resources/language_fr.txt", "// French\nplay = Au jeu");
  for (const auto& [table, language, key, text] : cases) {
    Write("resources/GameLocalization.csv", table);
    const auto texts = world.contexts.Find("game")->Make<PavoLocalization>();
    texts->SetLanguage(language);
    EXPECT_EQ(texts->Get(key), text) << table << language;
  }
}

TEST_F(ShellTest, TextsOnScreenFollowTheChosenLanguage) {
  Write("resources/GameLocalization.csv", "KEY,language_en,language_fr\nplay,Play,Jouer");
  Context& game = *world.contexts.Find("game");
  game.Bind<PavoLocalization>(engine::Reach::Shared);
  game.Bind<PavoLanguageSetting>(engine::Reach::Shared);
  SceneObject& label = world.AddObject("label");
  auto& text = label.Add<engine::Text>();
  text.text = "play";
  label.Add<PavoLocalizeView>();
  Frames(1);
  EXPECT_EQ(text.text, "Play");
  game.Get<PavoLanguageSetSingal>()->Dispatch(PavoLanguage::French);
  EXPECT_EQ(text.text, "Jouer");
  EXPECT_EQ(PavoLanguageSetting::GetDeviceLanguage("zh-TW"), PavoLanguage::ChineseTraditional);
  EXPECT_EQ(PavoLanguageSetting::GetDeviceLanguage("zh-SG"), PavoLanguage::ChineseSimplified);
  EXPECT_EQ(PavoLanguageSetting::GetDeviceLanguage("nl"), PavoLanguage::English);
}

}  // namespace
}  // namespace studio
