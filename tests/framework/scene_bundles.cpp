#include "engine/data/Sqlite.h"
#include "engine/device/Web.h"
#include "framework/scene/BundleManager.h"
#include "kernel_game.h"

namespace framework {
namespace {

using engine::TextAsset;

// Servers that answer at once, and count what they are asked for.
class Servers : public engine::Web {
 public:
  std::shared_ptr<const engine::WebLoad> Send(engine::WebRequest request) override {
    const std::string place = request.address.substr(request.address.rfind(':'));
    ++asked[place];
    auto load = std::make_shared<engine::WebLoad>();
    load->done = true;
    load->status = pages.contains(place) ? 200 : 404;
    load->body = pages[place];
    return load;
  }
  std::map<std::string, std::string> pages;
  std::map<std::string, int> asked;
};

class Bundles : public KernelGame {
 protected:
  Bundles() {
    world.machine.web = servers;
    world.machine.paths.cache = folder / "cache";
    Write("resources/banner.txt", "built in");
    Write("resources/hat.txt", "built in");
  }
  void Serve(const std::string& name, const std::string& path, const std::string& text) {
    const auto file = folder / "made.db";
    std::filesystem::remove(file);
    {
      engine::Sqlite made(file, engine::Sqlite::Access::Create);
      made.Change("CREATE TABLE files(path, data)");
      made.Change("INSERT INTO files VALUES (?, ?)", {path, text});
    }
    servers->pages[":8080/" + name + ".bundle"] = *engine::ReadFile(file);
  }
  AssetManager& Open() {
    auto& resources = world.AddObject("Resources").Add<AssetManager>();
    Frames(3);
    return resources;
  }
  std::string Load(AssetManager& resources, const std::string& path) {
    const auto task = resources.LoadResource<TextAsset>(path);
    Frames(5);
    return task.Result() ? task.Result()->text : "";
  }
  std::shared_ptr<Servers> servers = std::make_shared<Servers>();
};

TEST_F(Bundles, WhatTheCatalogueNamesComesFromItsBundleAndTheRestFromTheGame) {
  servers->pages[":8000/api/assetcatalogs"] = R"([{"assetbundle_set": [
    {"path": "spring", "asset_set": [{"path": "banner", "name": "events/banner"}, {"path": "hat", "name": "none"}]},
    {"path": "lost", "asset_set": [{"path": "shoe", "name": "shoe"}]}]}])";
  Serve("spring", "resources/events/banner.txt", "spring");
  AssetManager& resources = Open();
  EXPECT_EQ(resources.GetResource<TextAsset>("banner")->text, "built in");  // the bundle is not here yet
  const auto first = resources.LoadResource<TextAsset>("banner"), second = resources.LoadResource<TextAsset>("banner");
  Frames(5);
  EXPECT_EQ(first.Result()->text, "spring");
  EXPECT_EQ(second.Result()->text, "spring");
  EXPECT_EQ(resources.GetResource<TextAsset>("banner")->text, "spring");
  EXPECT_EQ(Load(resources, "hat"), "built in");
  EXPECT_EQ(Load(resources, "shoe"), "");
  EXPECT_EQ(Load(resources, "unheard of"), "");

  const int asked = servers->asked[":8080/spring.bundle"];
  EXPECT_EQ(Load(Open(), "banner"), "spring");  // the next run
  EXPECT_EQ(servers->asked[":8080/spring.bundle"], asked);
}

TEST_F(Bundles, AreRefusedWhenTheyReachOutOfTheirFolder) {
  servers->pages[":8000/api/assetcatalogs"] =
      R"([{"assetbundle_set": [{"path": "bad", "asset_set": [{"path": "hat", "name": "hat"}]}]}])";
  Serve("bad", "../../../hat.txt", "bad");
  AssetManager& resources = Open();
  EXPECT_EQ(Load(resources, "hat"), "built in");
  EXPECT_EQ(resources.FindBundle("bad", 0), nullptr);
  EXPECT_FALSE(std::filesystem::exists(folder / "cache/hat.txt"));
}

TEST_F(Bundles, ACatalogueReachesNoFileBesideItsBundles) {
  Write("secret.txt", "secret");
  servers->pages[":8000/api/assetcatalogs"] = R"([{"assetbundle_set": [
    {"path": "sly", "asset_set": [{"path": "hat", "name": "../../../../../secret"}]}]}])";
  Serve("sly", "resources/a.txt", "");
  EXPECT_EQ(Load(Open(), "hat"), "built in");
}

// Whatever is wrong with it, the game has its own.
TEST_F(Bundles, DamagedBundlesAndCataloguesAreLeftAlone) {
  const std::string good = R"([{"assetbundle_set": [{"path": "b", "asset_set": [{"path": "hat", "name": "hat"}]}]}])";
  for (const char* catalogue :
       {"", "{}", "[]", "[3]", R"([{"assetbundle_set": 3}])", R"([{"assetbundle_set": [{"path": "b"}]}])",
        R"([{"assetbundle_set": [{"path": ["b"], "asset_set": [{"path": "hat", "name": null}]}]}])", "[{\"assetb"}) {
    servers->pages[":8000/api/assetcatalogs"] = catalogue;
    AssetManager& resources = Open();
    EXPECT_TRUE(resources.CatalogReady());
    EXPECT_EQ(Load(resources, "hat"), "built in") << catalogue;
  }
  servers->pages[":8000/api/assetcatalogs"] = good;
  Serve("b", "resources/hat.txt", std::string(100000, 'x'));
  const std::string whole = servers->pages[":8080/b.bundle"];
  for (const std::string& bundle : {std::string(), std::string("no bundle"), whole.substr(0, whole.size() / 2)}) {
    servers->pages[":8080/b.bundle"] = bundle;
    EXPECT_EQ(Load(Open(), "hat"), "built in") << bundle.size();
  }
  servers->pages[":8080/b.bundle"] = whole;
  EXPECT_EQ(Load(Open(), "hat").size(), 100000u) << "once it is mended";
}

// Loaded ones still read their files.
TEST_F(Bundles, ACacheThatIsNotMaintainedHoldsNothingForLater) {
  AssetManager& resources = Open();
  resources.maintainBundleCache = false;
  engine::WriteFile(folder / "cache/bundles/of another run/file", "");
  for (const char* name : {"a", "b"}) {
    Serve(name, "resources/a.txt", name);
    resources.GetBundle(name, 0);
    Frames(3);
  }
  EXPECT_FALSE(std::filesystem::exists(folder / "cache/bundles/of another run"));
  EXPECT_EQ(resources.FindBundle("a", 0)->Find<TextAsset>("a")->text, "a");
}

TEST_F(Bundles, ComeFirstForAGameWhoseKernelHasThem) {
  Write("resources/Framework/Quorin_Application.json",
        R"({"name": "Kernel", "components": {"GameApplication": {}, "ContextRoot": {}, "GameDbInitializer": {},
                                             "AssetManager": {}}})");
  servers->pages[":8000/api/assetcatalogs"] =
      R"([{"assetbundle_set": [{"path": "b", "asset_set": [{"path": "hat", "name": "hat"}]}]}])";
  Serve("b", "resources/hat.txt", "spring");
  Start();
  Frames(10);
  EXPECT_EQ(world.scenes.Current(), "Cover");
  const auto manager = world.contexts.First()->Get<IAssetManager>();
  const auto hat = manager->LoadResource<TextAsset>("hat");
  Frames(5);
  EXPECT_EQ(hat.Result()->text, "spring");
}

TEST_F(Bundles, WithoutServersTheGameHasItsOwn) {
  AssetManager& resources = Open();
  EXPECT_TRUE(resources.CatalogReady());
  EXPECT_EQ(Load(resources, "banner"), "built in");
}

TEST_F(Bundles, TheOneThatIsAskedForLeastMakesRoom) {
  AssetManager& resources = Open();
  const auto fetch = [&](const std::string& name) {
    Serve(name, "resources/a.txt", name);
    resources.GetBundle(name, 0);
    Frames(3);
  };
  for (const char* name : {"a", "b", "c", "d"}) fetch(name);
  for (int i = 0; i < 20; ++i)
    for (const char* name : {"a", "c", "d"}) resources.FindBundle(name, 0);
  fetch("e");
  EXPECT_EQ(resources.FindBundle("b", 0), nullptr);
  for (const char* name : {"a", "c", "d", "e"}) EXPECT_NE(resources.FindBundle(name, 0), nullptr) << name;
  EXPECT_EQ(resources.FindBundle("a", 1), nullptr);  // another version
}

}  // namespace
}  // namespace framework
