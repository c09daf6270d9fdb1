#include "studio/core/Resources.h"
#include "engine/object/Template.h"
#include "studio/core/TweenWidgets.h"
#include "tests/framework/kernel_game.h"

namespace studio {
namespace {

class ResourcesTest : public framework::KernelGame {
 protected:
  ResourcesTest() {
    for (const char* name : {"hat", "coat", "pin", "free"})
      Write(fmt::format("resources/{}.json", name), R"({"name": "thing"})");
    const char* config = R"({"LocationDatas": [{"Id": "here", "AssetBundleDatas": [
      {"Id": "hats", "ResourceDatas": [{"Path": "hat", "Type": "Template"}], "Dependencies": ["pins", "nowhere"]},
      {"Id": "coats", "ResourceDatas": [{"Path": "coat", "Type": "Template"}], "Dependencies": ["pins"]},
      {"Id": "pins", "ResourceDatas": [{"Path": "pin", "Type": "Template"}], "Dependencies": ["hats"]},
      {"Id": "torn", "ResourceDatas": [{"Path": "shred", "Type": "Template"}]}]},
      {"Id": "far", "Location": 1, "AssetBundleDatas": [{"Id": "web"}, {"Id": "hats"}]},
      {"Id": "here", "Location": 1, "AssetBundleDatas": [{"Id": "twin"}]}]})";
    EXPECT_TRUE(resources.Init(config));
  }
  bool IsThere(const char* path) { return resources.Load<engine::Template>(path) != nullptr; }

  ResourceManager& resources = world.AddObject("kernel").Add<ResourceManager>();
};

TEST_F(ResourcesTest, AnAssetIsThereWhileItsBundleIs) {
  EXPECT_TRUE(IsThere("free"));
  EXPECT_FALSE(IsThere("hat"));
  EXPECT_TRUE(resources.LoadAssetBundle("hats"));
  EXPECT_TRUE(resources.LoadAssetBundle("coats"));
  EXPECT_TRUE(IsThere("hat") && IsThere("coat") && IsThere("pin"));

  resources.UnloadAssetBundle("pins");  // its own reference; two others need it
  resources.UnloadAssetBundle("hats");
  EXPECT_FALSE(IsThere("hat"));
  EXPECT_TRUE(IsThere("pin"));
  resources.UnloadAssetBundle("coats");
  EXPECT_FALSE(IsThere("pin"));

  EXPECT_FALSE(resources.Init("torn"));
  EXPECT_TRUE(IsThere("hat")) << "without a configuration everything loads by itself";
}

TEST_F(ResourcesTest, BundlesThatFailAreNamedAndTheOthersCome) {
  const auto request = resources.LoadAssetBundlesAsync(resources.GetAllAssetBundleIds());
  float last = 0;
  for (int frame = 0; frame < 10 && !request->isDone; ++frame) {
    Frames(1);
    EXPECT_GE(request->progress, last);
    last = request->progress;
  }
  EXPECT_TRUE(request->isDone);
  EXPECT_EQ(request->error, "torn: could not be loaded.\nweb: could not be loaded.\n");
  EXPECT_TRUE(IsThere("hat") && IsThere("coat"));
}

TEST_F(ResourcesTest, AListedSceneComesOnlyWithItsBundle) {
  Write("scenes/Shop.json", R"({"name": "Shop", "children": [{"use": "hat", "name": "Hat"}, {"use": "none"}]})");
  EXPECT_TRUE(resources.Init(R"({"LocationDatas": [{"AssetBundleDatas": [
    {"Id": "shops", "SceneDatas": [{"SceneName": "Shop"}]}]}]})"));
  EXPECT_EQ(resources.LoadSceneAsync("Shop", engine::SceneMode::Single), nullptr);
  EXPECT_FALSE(resources.LoadScene("Shop", engine::SceneMode::Single));
  resources.LoadAssetBundle("shops");
  const auto request = resources.LoadSceneAsync("Shop", engine::SceneMode::Single);
  Frames(3);
  EXPECT_TRUE(request->isDone);
  EXPECT_NE(world.FindNamed("Shop/Hat"), nullptr);
}

TEST_F(ResourcesTest, TextsAndOtherAssetsComeWithALaterFrame) {
  Write("resources/list.csv", "a,b");
  resources.LoadAssetBundle("coats");
  const auto text = resources.LoadAsync<engine::TextAsset>("list");
  const auto coat = resources.LoadAsync<engine::Template>("coat"), hat = resources.LoadAsync<engine::Template>("hat");
  EXPECT_FALSE(text.IsSettled());
  Frames(3);
  EXPECT_EQ(text.Result()->text, "a,b");
  EXPECT_NE(coat.Result(), nullptr);
  EXPECT_EQ(hat.Result(), nullptr) << "its bundle is not there";
}

TEST_F(ResourcesTest, APanelTurnsRoundInTheMidstOfItsWay) {
  SceneObject& panel = world.AddObject("panel");
  auto& move = panel.Add<PavoTweenPosition>();
  move.positionRange = {glm::vec3(0), glm::vec3(10, 0, 0)};
  panel.Add<PavoTweenAlpha>();  // has nothing to fade
  auto& driver = panel.Add<PavoTweenShowOrHide>();
  Frames(5);
  EXPECT_EQ(panel.transform.LocalPosition().x, 0) << "nothing moves by itself";
  framework::Lines ends;
  driver.Show([&] { ends.push_back("shown"); });
  Frames(2);
  const float halfway = panel.transform.LocalPosition().x;
  EXPECT_TRUE(halfway > 0 && halfway < 10) << halfway;
  driver.Hide([&] { ends.push_back("hidden"); });
  EXPECT_EQ(panel.transform.LocalPosition().x, halfway);
  Frames(6);
  EXPECT_EQ(panel.transform.LocalPosition().x, 0);
  EXPECT_TRUE(driver.IsHided());
  driver.Hide([&] { ends.push_back("hidden already"); });
  EXPECT_EQ(ends, (framework::Lines{"hidden", "hidden already"}));
}

}  // namespace
}  // namespace studio
