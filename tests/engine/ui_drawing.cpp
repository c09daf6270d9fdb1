#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "tests/engine/Drawing.h"

namespace engine {
namespace {

// A window of 60 x 40 pixels, in which a pixel is 19.2 units. Places are given in pixels from the lower left.
class InterfaceDrawing : public Drawing {
 protected:
  static constexpr float unit = Canvas::height / 40;

  InterfaceDrawing() {
    canvas.Add<Canvas>();
    interface.SetWindow({60, 40});
    interface.Arrange();
  }
  engine::Picture& Add(SceneObject& parent, Rect place, const Color& color) {
    SceneObject& object = parent.AddChild("picture");
    object.AddPane().SetSize(place.Size() * unit);
    object.transform.SetPosition(interface.ToWorld(place.Center()));
    engine::Picture& picture = object.Add<engine::Picture>();
    picture.color = color;
    return picture;
  }
  Image Frame() {
    graphics.Clear({0, 0, 0, 1});
    world.RunFrame(0.1f);
    return graphics.Read();
  }

  World world;
  Interface interface{world, "build/data/fonts"};
  SceneObject& canvas = world.AddObject("canvas");
};

TEST_F(InterfaceDrawing, AMaskCutsWhatLiesBelowItAndNothingElse) {
  engine::Picture& window = Add(canvas, {10, 10, 20, 20}, {1, 0, 0});
  window.Object().Add<Mask>();
  engine::Picture& inner = Add(window.Object(), {20, 0, 30, 40}, {0, 1, 0});
  inner.Object().Add<Mask>();
  Add(inner.Object(), {0, 15, 60, 5}, {0, 0, 1});
  Add(canvas, {40, 10, 10, 10}, {1, 1, 1});
  const Image seen = Frame();
  EXPECT_EQ(seen.At(15, 12), red);
  EXPECT_EQ(seen.At(25, 12), green);
  EXPECT_EQ(seen.At(25, 8), black);
  EXPECT_EQ(seen.At(31, 12), black);
  EXPECT_EQ(seen.At(15, 17), red);  // blue is cut by both
  EXPECT_EQ(seen.At(29, 17), blue);
  EXPECT_EQ(seen.At(30, 17), black);
  EXPECT_EQ(seen.At(45, 15), white);
}

TEST_F(InterfaceDrawing, EveryKindOfChangeShowsInTheNextFrame) {
  engine::Picture& panel = Add(canvas, {0, 0, 40, 40}, {1, 0, 0});
  engine::Picture& front = Add(panel.Object(), {10, 10, 20, 20}, {0, 1, 0});
  const auto middle = [&] { return Frame().At(20, 20); };
  EXPECT_EQ(middle(), green);
  EXPECT_EQ(middle(), green);  // unchanged, from what was kept
  front.color = {0, 0, 1};
  EXPECT_EQ(middle(), blue);
  front.sprite = std::make_shared<Sprite>(Plain(green));
  front.color = {};
  EXPECT_EQ(middle(), green);
  front.Object().transform.SetPosition(interface.ToWorld({50, 20}));
  EXPECT_EQ(middle(), red);
  front.Object().transform.SetPosition(interface.ToWorld({20, 20}));
  front.Object().Add<CanvasGroup>().alpha = 0;
  EXPECT_EQ(middle(), red);
  panel.Object().Destroy();
  EXPECT_EQ(middle(), black);
}

TEST_F(InterfaceDrawing, TextTakesItsColourFromItsMarks) {
  SceneObject& object = canvas.AddChild("text");
  object.AddPane().SetSize({1100, 700});
  Text& text = object.Add<Text>();
  text.text = "<color=#00FF00>|</color>";
  text.size = 700;
  const Image seen = Frame();
  EXPECT_TRUE(std::ranges::any_of(seen.Pixels(), [](Pixel pixel) { return pixel == green; }));
  EXPECT_EQ(seen.At(5, 20), black);
}

}  // namespace
}  // namespace engine
