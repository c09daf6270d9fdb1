#include <gtest/gtest.h>

#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"

namespace engine {
namespace {

std::vector<std::string> heard;
void Note(const Component& who, const char* what) {
  heard.push_back(who.Object().Name() + " " + what);
}

class Pressed : public Component, public PressHandler, public ClickHandler {
 public:
  void OnPointerDown(const PointerEvent&) override { Note(*this, "down"); }
  void OnPointerUp(const PointerEvent&) override { Note(*this, "up"); }
  void OnPointerClick(const PointerEvent&) override { Note(*this, "click"); }
};
class Dragged : public Component, public DragHandler {
 public:
  void OnBeginDrag(const PointerEvent&) override { Note(*this, "begin"); }
  void OnDrag(const PointerEvent&) override { Note(*this, "drag"); }
  void OnEndDrag(const PointerEvent&) override { Note(*this, "end"); }
};

// A canvas of 1366 x 768 pixels; places count from its middle.
class PointerTest : public testing::Test {
 protected:
  void SetUp() override { heard.clear(); }
  SceneObject& Add(SceneObject& parent, const char* name, Rect place) {
    SceneObject& object = parent.AddChild(name);
    object.AddPane().SetSize(place.Size());
    object.AddPane().SetAnchoredPosition(place.Center());
    object.Add<Picture>();
    return object;
  }
  static glm::vec2 At(float x, float y) { return {683 + x, 384 + y}; }
  std::string Topmost(float x, float y) {
    const SceneObject* top = interface.events.TopmostAt(At(x, y));
    return top ? top->Name() : "nothing";
  }
  std::vector<std::string> Take() { return std::exchange(heard, {}); }

  World world;
  Interface interface{world, "build/data/fonts"};
  SceneObject& canvas = world.AddObject("canvas");
  Canvas& settings = canvas.Add<Canvas>();
};
using Lines = std::vector<std::string>;

TEST_F(PointerTest, TheTopmostThatMayBeTouchedIsHit) {
  SceneObject& back = Add(canvas, "back", {-200, -200, 400, 400});
  SceneObject& window = Add(back, "window", {-100, -100, 200, 200});
  window.Add<Mask>();
  Add(window, "list", {-50, -150, 100, 300});
  SceneObject& glass = Add(canvas, "glass", {-300, 0, 600, 50});
  glass.Get<Picture>()->catchesPointer = false;
  SceneObject& faded = Add(canvas, "faded", {150, -200, 50, 400});
  faded.Add<CanvasGroup>().catchesPointer = false;
  Add(faded, "within", {-25, -200, 50, 400});
  SceneObject& turned = Add(back, "turned", {-200, -190, 100, 10});
  turned.transform.SetLocalEuler({0, 0, 90});

  EXPECT_EQ(Topmost(0, 0), "list");
  EXPECT_EQ(Topmost(0, 120), "back");  // the mask cuts the list off
  EXPECT_EQ(Topmost(90, 0), "window");
  EXPECT_EQ(Topmost(-250, 20), "nothing");
  EXPECT_EQ(Topmost(170, 0), "back");
  EXPECT_EQ(Topmost(-150, -150), "turned");
  EXPECT_EQ(Topmost(-190, -185), "back");

  // Another canvas lies above if its order says so, and so does a part that overrides sorting.
  SceneObject& lower = world.AddObject("lower");
  lower.Add<Canvas>().order = -1;
  Add(lower, "ground", {-683, -384, 1366, 768});
  EXPECT_EQ(Topmost(0, 0), "list");
  EXPECT_EQ(Topmost(-250, 20), "ground");
  Canvas& raised = window.At("list")->Add<Canvas>();
  raised.overrides = true;
  raised.order = 5;
  EXPECT_EQ(Topmost(0, 120), "list");
}

TEST_F(PointerTest, GesturesBelongToTheSceneOnlyWhereNothingButLayerTwoLies) {
  Add(canvas, "hint", {0, 0, 100, 100}).SetLayer(2);
  EXPECT_FALSE(interface.events.IsOverInterface(At(50, 50)));
  Add(canvas, "button", {0, 0, 50, 50});
  EXPECT_TRUE(interface.events.IsOverInterface(At(25, 25)));
}

TEST_F(PointerTest, EachKindOfEventGoesToTheNearestThatHandlesIt) {
  struct Row {
    const char* what;
    bool listDrags, buttonDrags;
    std::vector<glm::vec2> way;
    Lines heard;
  };
  for (const Row& row : std::initializer_list<Row>{
           {"a tap", true, false, {{0, 0}, {5, 0}}, {"button down", "button up", "button click"}},
           {"a finger that leaves the button", false, false, {{0, 0}, {90, 0}}, {"button down", "button up"}},
           {"a list that is dragged by its button",
            true,
            false,
            {{0, 0}, {0, 30}, {0, 10}},
            {"button down", "button up", "list begin", "list drag", "list drag", "list end"}},
           {"a button that is dragged itself",
            true,
            true,
            {{0, 0}, {0, 30}},
            {"button down", "button begin", "button drag", "button up", "button click", "button end"}},
           {"beside the button", true, false, {{90, 0}, {90, 5}}, {}},
       }) {
    SceneObject& list = Add(canvas, "list", {-100, -100, 200, 200});
    SceneObject& button = Add(list, "button", {-50, -50, 100, 100});
    Add(button, "icon", {-50, -50, 100, 100});
    button.Add<Pressed>();
    if (row.listDrags) list.Add<Dragged>();
    if (row.buttonDrags) button.Add<Dragged>();
    interface.events.Press(0, At(row.way[0].x, row.way[0].y));
    for (const glm::vec2 place : row.way) interface.events.Move(0, At(place.x, place.y));
    interface.events.Lift(0, At(row.way.back().x, row.way.back().y));
    EXPECT_EQ(Take(), row.heard) << row.what;
    list.Destroy();
  }
}

TEST_F(PointerTest, SwitchedOffItEndsWhatGoesOnWithoutAClick) {
  SceneObject& button = Add(canvas, "button", {-50, -50, 100, 100});
  button.Add<Pressed>();
  interface.events.Press(0, At(0, 0));
  interface.events.SetEnabled(false);
  interface.events.Lift(0, At(0, 0));
  interface.events.Press(1, At(0, 0));
  EXPECT_EQ(Take(), (Lines{"button down", "button up"}));
  interface.events.SetEnabled(true);
  interface.events.Press(1, At(0, 0));
  button.Destroy();
  interface.events.Lift(1, At(0, 0));
  EXPECT_EQ(Take(), (Lines{"button down"}));
}

TEST_F(PointerTest, PlacesOnTheScreenTurnIntoPlacesOnARectangleAndBack) {
  interface.SetWindow({2732, 1536});
  interface.Arrange();
  SceneObject& panel = Add(canvas, "panel", {100, 50, 200, 100});
  panel.transform.SetLocalScale(glm::vec3(2));
  EXPECT_LT(glm::distance(interface.MiddleOnScreen(panel), glm::vec2(1366 + 400, 768 + 200)), 0.01f);
  const glm::vec2 local = *interface.ToLocal(panel, {1366 + 404, 768 + 200});
  EXPECT_NEAR(local.x, 1, 0.001f);
  panel.transform.SetLocalScale(glm::vec3(0));
  EXPECT_FALSE(interface.ToLocal(panel, {0, 0}));
}

}  // namespace
}  // namespace engine
