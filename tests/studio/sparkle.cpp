#include "studio/tools/Sparkle.h"

#include "engine/device/Random.h"
#include "engine/draw/DrawTypes.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Stage.h"
#include "engine/frame/World.h"
#include "studio/tools/Mirror.h"
#include "tests/engine/Drawing.h"

namespace studio {
namespace {

using engine::SpriteRenderer;

// Looks at the origin from five metres away; the screen shows four from bottom to top.
class Shine : public engine::Drawing {
 protected:
  Shine() {
    world.assets = &assets;
    engine::AddDrawLoaders(assets);
    world.contexts.Add("game").BindValue(std::make_shared<engine::Random>(1u));
    camera.GetTransform().SetPosition({0, 0, -5});
    camera.fieldOfView = glm::degrees(2 * std::atan(2.f / 5));
  }
  ~Shine() override { world.contexts.End("game"); }

  engine::Image After(float seconds) {
    for (float passed = 0; passed < seconds; passed += .05f) world.RunFrame(.05f);
    return graphics.Read();
  }
  static int Drawn(const engine::Image& look) {
    return static_cast<int>(std::ranges::count_if(look.Pixels(), [](engine::Pixel pixel) { return pixel != black; }));
  }

  engine::Assets assets{"build/data"};
  engine::World world;
  engine::Stage stage{world, graphics};
  engine::Camera& camera = world.AddObject("Camera").Add<engine::Camera>();
  SceneObject& bow = world.AddObject("Bow");
};

class Bow : public Shine {
 protected:
  Bow() {
    renderer.mesh = assets.Load<engine::Mesh>("goods/ornaments/bow_satin");
    renderer.SetMaterials({std::make_shared<engine::Material>("figure/cloth")});
    bow.transform.SetLocalScale(glm::vec3(12));
  }
  engine::MeshRenderer& renderer = bow.Add<engine::MeshRenderer>();
};

TEST_F(Bow, VanishesWithinASecondAndComesBackAsItWas) {
  auto& fade = bow.Add<PavoShowModelFadeView>();
  const engine::Image whole = After(.1f);
  ASSERT_GT(Drawn(whole), 50);
  fade.Close();
  const int half = Drawn(After(.5f));
  EXPECT_GT(half, 0);
  EXPECT_LT(half, Drawn(whole));
  EXPECT_EQ(Drawn(After(.6f)), 0);
  fade.Open();
  EXPECT_FALSE(fade.EffectShowFinished());
  EXPECT_EQ(After(1.1f).Pixels(), whole.Pixels());
  EXPECT_TRUE(fade.EffectShowFinished());
}

TEST_F(Bow, KeepsItsSparksWhereverItMoves) {
  SceneObject& object = bow.AddChild("Sparks");
  auto& effect = object.Add<PavoSkinnedMeshEffect>();
  effect.emitDuration = {.5f, .5f};
  effect.particleLifetime = {.5f, 1};
  After(.3f);
  bow.transform.SetPosition({7, 3, 0});
  After(.1f);
  const auto& sparks = object.Get<engine::ParticleSystem>()->Particles();
  ASSERT_FALSE(sparks.empty());
  const engine::Bounds bounds = renderer.WorldBounds();
  for (const engine::Particle& spark : sparks) {
    const glm::vec3 at = object.transform.ToWorld(spark.at);
    EXPECT_TRUE(glm::all(glm::greaterThan(at, bounds.low - .01f)) && glm::all(glm::lessThan(at, bounds.high + .01f)));
  }
  After(2);
  EXPECT_TRUE(bow.Children().empty()) << "the effect goes with its last spark";
}

class Shining : public Shine {
 protected:
  SceneObject& Add(engine::Pixel color, glm::vec3 at, float side) {
    SceneObject& object = world.AddObject("Sprite");
    object.transform.SetPosition(at);
    object.transform.SetLocalScale(glm::vec3(side * SpriteRenderer::unitsPerMetre));
    object.Add<SpriteRenderer>().sprite = std::make_shared<engine::Sprite>(Plain(color));
    return object;
  }
  Mirror& mirror = world.AddObject("Mirror").Add<Mirror>();
};

TEST_F(Shining, AFloorShowsWhoStandsOnItUpsideDown) {
  Add(red, {0, -.25f, 0}, .5f);
  Add(green, {0, .25f, 0}, .5f);
  mirror.GetTransform().SetPosition({0, -.5f, 0});
  mirror.size = {4, 8};
  mirror.m_ClipPlaneOffset = 0;
  const engine::Image look = After(.2f);
  EXPECT_EQ(look.At(30, 22), green);
  EXPECT_EQ(look.At(30, 17), red);
  EXPECT_EQ(look.At(30, 12), red);
  EXPECT_EQ(look.At(30, 7), green);
}

TEST_F(Shining, AGlassOnTheWallShowsWhatIsBehindTheViewerAndNothingBehindTheWall) {
  Add(red, {4, 0, -7}, 4);
  Add(green, {1.25f, 0, 4}, 1);
  SceneObject& never = Add(blue, {-4, 0, -7}, 4);
  never.SetLayer(4);
  mirror.GetTransform().SetPosition({0, 0, 2});
  mirror.GetTransform().SetEuler({-90, 0, 0});
  mirror.size = {8, 8};
  ASSERT_LT(mirror.GetTransform().Up().z, -.99f);
  const engine::Image look = After(.2f);
  EXPECT_EQ(look.At(42, 20), red);
  EXPECT_EQ(look.At(18, 20), black);
}

}  // namespace
}  // namespace studio
