#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Scenery.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Stage.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "tests/engine/Drawing.h"

namespace engine {
namespace {

class StageTest : public Drawing {
 protected:
  // Sees 60 x 40 units, one for each pixel, from the lower left.
  Camera& AddCamera(float depth = 0) {
    SceneObject& object = world.AddObject("Camera");
    object.transform.SetLocalPosition({30, 20, -10});
    auto& camera = object.Add<Camera>();
    camera.orthographic = true;
    camera.size = 20;
    camera.depth = depth;
    return camera;
  }
  SpriteRenderer& AddSprite(Pixel color, glm::vec3 at, float side) {
    SceneObject& object = world.AddObject("Sprite");
    object.transform.SetLocalPosition(at);
    object.transform.SetLocalScale(glm::vec3(side * SpriteRenderer::unitsPerMetre));
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = std::make_shared<Sprite>(Plain(color));
    return renderer;
  }
  Image Frame() {
    world.RunFrame(1 / 30.f);
    return graphics.Read();
  }

  World world;
  Stage stage{world, graphics};
};

TEST_F(StageTest, CamerasLieOverEachOtherByDepthAndSeeTheirLayers) {
  Camera& over = AddCamera(2);
  Camera& ground = AddCamera(1);
  ground.background = {0, 0, 1, 1};
  ground.layers = LayerMask::Only(0);
  over.clear = ClearMode::Depth;
  over.layers = LayerMask::Only(5);
  over.viewport = {.5f, 0, .5f, 1};
  AddSprite(red, {10, 10, 0}, 6);
  AddSprite(green, {30, 20, 0}, 200).Object().SetLayer(5);
  const Image seen = Frame();
  EXPECT_EQ(seen.At(10, 10), red);
  EXPECT_EQ(seen.At(20, 10), blue);
  EXPECT_EQ(seen.At(40, 10), green);
  over.SetEnabled(false);
  EXPECT_EQ(Frame().At(40, 10), blue);
}

TEST_F(StageTest, OrderDecidesWhatLiesInFrontThenDistance) {
  AddCamera();
  SpriteRenderer& near = AddSprite(red, {10, 10, 0}, 10);
  AddSprite(green, {10, 10, 5}, 10);
  EXPECT_EQ(Frame().At(10, 10), red);
  near.order = -1;
  EXPECT_EQ(Frame().At(10, 10), green);
}

// Otherwise people would stand on the wall of their room.
TEST_F(StageTest, AWideWindowLeavesTheFloorOfARoomWhereItIs) {
  AddCamera();
  Image room(60, 80, blue);
  for (int y = 0; y < 20; ++y)
    for (int x = 0; x < 60; ++x) room.At(x, y) = red;
  world.AddObject("Room").Add<Backdrop>().sprite = std::make_shared<Sprite>(std::make_shared<Texture>(room));
  const Image seen = Frame();
  EXPECT_EQ(seen.At(30, 8), red);
  EXPECT_EQ(seen.At(30, 12), blue);
}

TEST_F(StageTest, ACameraThatIsOffFilmsIntoItsTextureWhenTold) {
  Camera& camera = AddCamera();
  camera.target = std::make_shared<RenderTexture>(30, 20);
  camera.background = {1, 1, 1, 0};
  camera.SetEnabled(false);
  AddSprite(red, {30, 20, 0}, 10);
  camera.Render();
  EXPECT_EQ(camera.target->Pixels().At(15, 10), red);
  EXPECT_EQ(camera.target->Pixels().At(2, 2), (Pixel{255, 255, 255, 0}));
  EXPECT_EQ(graphics.Target(), nullptr);
}

TEST_F(StageTest, PointsOfTheScreenAndTheWorldLeadToEachOther) {
  for (const bool orthographic : {true, false}) {
    Camera& camera = AddCamera();
    camera.orthographic = orthographic;
    camera.viewport = {.5f, 0, .5f, 1};
    camera.GetTransform().SetEuler({10, 30, 0});
    const glm::vec3 ahead = camera.GetTransform().Position() + camera.GetTransform().Forward() * 7.f;
    const glm::vec3 middle = camera.WorldToScreen(ahead);
    EXPECT_NEAR(middle.x, 45, 1e-3);
    EXPECT_NEAR(middle.y, 20, 1e-3);
    EXPECT_NEAR(middle.z, 7, 1e-4);
    const glm::vec3 point = camera.ScreenToWorld({50, 33, 4});
    EXPECT_LT(glm::distance(camera.WorldToScreen(point), glm::vec3(50, 33, 4)), 1e-3);
    const Ray ray = camera.ScreenRay({50, 33});
    const glm::vec3 along = point - ray.origin;
    EXPECT_LT(glm::length(glm::cross(ray.direction, along)), 1e-3) << "the ray goes through the point";
  }
}

TEST_F(StageTest, AFilterChangesTheFinishedPicture) {
  class Invert final : public Component, public PictureFilter {
    void Apply(const Texture& picture) override {
      Graphics::Get().Fill(*Graphics::Get().White(), Color{0, 1, 0, 1});
      Graphics::Get().Fill(picture, Color{1, 1, 1, .5f});
    }
  };
  Camera& camera = AddCamera();
  camera.background = {1, 0, 0, 1};
  camera.Object().Add<Invert>();
  const Pixel seen = Frame().At(5, 5);
  EXPECT_NEAR(seen.r, 128, 1);
  EXPECT_NEAR(seen.g, 128, 1);
}

TEST_F(StageTest, ALineIsRoundAndEvenAtItsBends) {
  AddCamera();
  auto& line = world.AddObject("Line").Add<LineRenderer>();
  line.points = {{10, 10, 0}, {40, 10, 0}, {40, 30, 0}};
  line.startWidth = line.endWidth = 8;
  line.startColor = line.endColor = {1, 1, 1, .5f};
  const Image seen = Frame();
  const Pixel half = seen.At(20, 10);
  EXPECT_NEAR(half.r, 128, 1);
  for (const auto [x, y] : {std::pair{38, 12}, {41, 8}, {40, 10}, {37, 13}, {42, 25}}) EXPECT_EQ(seen.At(x, y), half);
  EXPECT_EQ(seen.At(43, 6), black) << "the corner is rounded off";
  EXPECT_EQ(seen.At(20, 15), black);
}

TEST_F(StageTest, ParticlesFlyAndTheirObjectGoesWithTheLast) {
  AddCamera();
  SceneObject& object = world.AddObject("Sparks");
  object.transform.SetLocalPosition({10, 10, 0});
  object.SetActive(false);
  auto& sparks = object.Add<ParticleSystem>();
  sparks.sprites = {std::make_shared<Sprite>(Plain(green))};
  sparks.rate = 0;
  sparks.burst = 3;
  sparks.seconds = .5f;
  sparks.spread = 0;
  sparks.direction = {1, 0, 0};
  sparks.speed = {30, 30};
  sparks.size = {6, 6};
  sparks.autoDestroy = true;
  EXPECT_FALSE(sparks.IsAlive());
  object.SetActive(true);
  EXPECT_EQ(sparks.Particles().size(), 3u);
  for (int i = 0; i < 15; ++i) world.RunFrame(1 / 30.f);
  EXPECT_EQ(graphics.Read().At(25, 10), green);
  const Ref<SceneObject> remains = object;
  for (int i = 0; i < 20; ++i) world.RunFrame(1 / 30.f);
  EXPECT_FALSE(remains);
}

TEST_F(StageTest, SparksInAnInterfaceFlyBetweenItsPictures) {
  AddCamera();
  Interface interface(world, "build/data/fonts");
  SceneObject& canvas = world.AddObject("canvas");
  canvas.Add<Canvas>();
  constexpr float unit = Canvas::height / 40;  // of the canvas, for a pixel
  const auto add = [&](float x, const Color& color) {
    SceneObject& object = canvas.AddChild("picture");
    object.AddPane().SetSize({10 * unit, 40 * unit});
    object.transform.SetLocalPosition({x * unit, 0, 0});
    object.Add<engine::Picture>().color = color;
  };
  add(0, {1, 0, 0, 1});
  auto& sparks = canvas.AddChild("sparks").Add<ParticleSystem>();
  sparks.sprites = {std::make_shared<Sprite>(Plain(green))};
  sparks.Stop();
  sparks.Particles().push_back({.size = 20 * unit, .life = 10});
  add(8, {0, 0, 1, 1});
  const Image seen = Frame();
  EXPECT_EQ(seen.At(30, 20), green);
  EXPECT_EQ(seen.At(38, 20), blue);
  EXPECT_EQ(seen.At(30, 35), red);
}

TEST_F(StageTest, ARendererChangesItsOwnCopyOfAMaterial) {
  const auto shared = std::make_shared<Material>("sprite");
  SpriteRenderer& one = AddSprite(red, {}, 1);
  SpriteRenderer& other = AddSprite(red, {}, 1);
  one.SetMaterials({shared});
  other.SetMaterials({shared});
  Material* own = one.OwnMaterial();
  own->SetFloat("_Cutoff", 1);
  EXPECT_EQ(one.OwnMaterial(), own) << "copied once";
  EXPECT_FALSE(other.SharedMaterials()[0]->Has("_Cutoff"));
}

TEST_F(StageTest, ContentNamesTheLayersOfACamera) {
  world.layerNames[5] = "UI";
  Camera& camera = AddCamera();
  Reading reading;
  reading.self = &camera.Object();
  ReadFields(&camera, Camera::Fields(), Json::Parse(R"({"layers": ["UI"], "clear": "Depth", "depth": 99})"), reading);
  EXPECT_TRUE(reading.problems.empty());
  EXPECT_EQ(camera.layers, LayerMask::Only(5));
  EXPECT_EQ(camera.clear, ClearMode::Depth);
  ReadFields(&camera, Camera::Fields(), Json::Parse(R"({"layers": ["Moon"]})"), reading);
  EXPECT_EQ(reading.problems.size(), 1u);
}

}  // namespace
}  // namespace engine
