#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Interface.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiTypes.h"

namespace engine {
namespace {

// A canvas of 1366 x 768 pixels; places count from its middle.
class ControlTest : public testing::Test {
 protected:
  ControlTest() {
    AddUiTypes(world.types);
    canvas.Add<Canvas>();
  }
  SceneObject& Add(SceneObject& parent, const char* name, Rect place) {
    SceneObject& object = parent.AddChild(name);
    object.AddPane().SetSize(place.Size());
    object.AddPane().SetAnchoredPosition(place.Center());
    object.Add<Picture>();
    return object;
  }
  void Drag(std::initializer_list<glm::vec2> way) {
    input.BeginFrame();
    interface.events.Press(0, *way.begin() + middle);
    for (const glm::vec2 place : way) {
      interface.events.Move(0, place + middle);
      world.RunFrame(0.02f);
    }
    interface.events.Lift(0, *(way.end() - 1) + middle);
  }
  void Frames(int count) {
    while (count-- > 0) world.RunFrame(0.05f);
  }
  static constexpr glm::vec2 middle{683, 384};

  World world;
  Input input;
  Interface interface{world, "build/data/fonts", &input};
  SceneObject& canvas = world.AddObject("canvas");
};

TEST_F(ControlTest, AButtonGivesWaySpringsBackAndCallsOnlyWhileItMay) {
  SceneObject& panel = Add(canvas, "panel", {-200, -200, 400, 400});
  SceneObject& object = Add(panel, "button", {-50, -50, 100, 100});
  Button& button = object.Add<Button>();
  int pressed = 0;
  const Connection connection = button.Pressed.Connect([&] { ++pressed; });
  world.clock.SetScale(0);  // popups answer while the game stands still
  interface.events.Press(0, middle);
  Frames(3);
  EXPECT_FLOAT_EQ(object.transform.LocalScale().x, 0.94f);
  interface.events.Lift(0, middle);
  Frames(5);
  EXPECT_EQ(object.transform.LocalScale(), glm::vec3(1));
  EXPECT_EQ(pressed, 1);

  panel.Add<CanvasGroup>().interactable = false;
  Drag({{0, 0}});
  EXPECT_EQ(pressed, 1);
}

TEST_F(ControlTest, OfAGroupOneSwitchIsOn) {
  ToggleGroup& group = canvas.Add<ToggleGroup>();
  std::vector<Toggle*> toggles;
  std::string heard;
  std::vector<Connection> connections;
  for (int i = 0; i < 3; ++i) {
    SceneObject& object = Add(canvas, "toggle", {i * 100.f, 0, 90, 90});
    object.SetActive(false);
    toggles.push_back(&object.Add<Toggle>());
    toggles[i]->group = group;
    object.SetActive(true);
    connections.push_back(
        toggles[i]->Changed.Connect([&heard, i](bool on) { heard += std::to_string(i) + (on ? "+" : "-"); }));
  }
  toggles[2]->Set(true, Notify::No);
  Drag({{50, 50}});
  Drag({{50, 50}});  // the one that is on stays on
  EXPECT_EQ(group.FirstOn(), toggles[0]);
  EXPECT_EQ(heard, "2-0+");
}

TEST_F(ControlTest, ASliderFollowsTheFingerFromThePressOn) {
  SceneObject& bar = Add(canvas, "bar", {-100, -10, 200, 20});
  Slider& slider = bar.Add<Slider>();
  slider.most = 10;
  slider.whole = true;
  Drag({{1, 0}});
  EXPECT_EQ(slider.Value(), 5);
  Drag({{0, 0}, {51, 300}});
  EXPECT_EQ(slider.Value(), 8);
  Drag({{0, 0}, {500, 0}});
  EXPECT_EQ(slider.Value(), 10);
}

// ---------------------------------------------------------------- lists

// A list of ten rows, 100 high each, in a window of 300. A row passes drags that go up or down to the list.
class Row : public Component, public DragHandler {
 public:
  Ref<ScrollView> view;
  void OnBeginDrag(const PointerEvent& event) override { view->OnBeginDrag(event); }
  void OnDrag(const PointerEvent& event) override { view->OnDrag(event); }
  void OnEndDrag(const PointerEvent& event) override { view->OnEndDrag(event); }
};

class ScrollTest : public ControlTest {
 protected:
  ScrollTest() {
    content.AddPane().SetAnchors({0, 1}, {1, 1});
    content.AddPane().SetPivot({0.5f, 1});
    content.AddPane().SetOffsets({0, -10}, {0, 0});
    VerticalLayout& rows = content.Add<VerticalLayout>();
    rows.fills = true;
    content.Add<ContentFitter>();
    for (int i = 0; i < 10; ++i) Add(content, "row", {0, 0, 50, 100}).Add<Row>().view = view;
    view.content = content;
    Frames(1);
  }
  float Top() const { return content.transform.LocalPosition().y; }

  SceneObject& list = Add(canvas, "list", {-100, -150, 200, 300});
  ScrollView& view = list.Add<ScrollView>();
  SceneObject& content = list.AddChild("content");
};

TEST_F(ScrollTest, DragsThatOthersPassOnMoveItAndItCoastsToItsEnd) {
  EXPECT_EQ(content.GetPane()->Size(), glm::vec2(200, 1000));
  EXPECT_EQ(Top(), 150);
  Drag({{0, -100}, {0, -50}, {0, 50}});
  EXPECT_EQ(Top(), 300);
  EXPECT_GT(view.Velocity().y, 100);
  Frames(100);
  EXPECT_GT(Top(), 350);
  EXPECT_EQ(view.Velocity().y, 0);

  view.SetVelocity({0, 9000});
  Frames(60);
  EXPECT_EQ(Top(), 850);  // the last row at the lower edge
  EXPECT_EQ(view.Shares().y, 0);
  view.SetShares({0, 0.5f});
  EXPECT_EQ(Top(), 500);
}

TEST_F(ScrollTest, PulledBeyondItsEndItGivesWayAndReturns) {
  interface.events.Press(0, middle);
  interface.events.Move(0, middle - glm::vec2(0, 100));
  EXPECT_LT(Top(), 150);
  EXPECT_GT(Top(), 80);
  interface.events.Lift(0, middle - glm::vec2(0, 100));
  Frames(40);
  EXPECT_EQ(Top(), 150);
}

TEST_F(ScrollTest, RowsCloseUpWhenOneIsGoneAndStayWhereTheyAreWhenSwitchedOff) {
  const auto place = [&](int row) { return content.Children()[row]->transform.LocalPosition().y; };
  const float second = place(1);
  content.Children()[1]->Destroy();
  Frames(1);
  EXPECT_EQ(place(1), second);
  EXPECT_EQ(content.GetPane()->Size().y, 900);

  content.Get<VerticalLayout>()->SetEnabled(false);
  content.Children()[0]->Destroy();
  Frames(1);
  EXPECT_EQ(place(0), second);
  content.Get<VerticalLayout>()->SetEnabled(true);
  EXPECT_EQ(place(0), second + 100);  // at once
}

TEST_F(ControlTest, GridsFillRowsOrColumnsFromTheUpperLeft) {
  struct Case {
    GridLayout::Constraint constraint;
    int count;
    glm::vec2 third;  // where the third cell is, in cells
  };
  for (const Case& row :
       {Case{GridLayout::Constraint::Free, 1, {2, 0}}, Case{GridLayout::Constraint::Columns, 2, {0, 1}},
        Case{GridLayout::Constraint::Rows, 2, {1, 0}}}) {
    SceneObject& object = Add(canvas, "grid", {0, 0, 350, 350});
    object.GetPane()->SetPivot({0, 1});
    for (int i = 0; i < 4; ++i) Add(object, "cell", {0, 0, 1, 1}).AddPane().SetPivot({0, 1});
    GridLayout& grid = object.Add<GridLayout>();
    grid.spacing = {10, 10};
    grid.padding = {.left = 5, .top = 7};
    grid.constraint = row.constraint;
    grid.count = row.count;
    Frames(1);
    EXPECT_EQ(glm::vec2(object.Children()[2]->transform.LocalPosition()),
              glm::vec2(5, -7) + row.third * glm::vec2(110, -110));
  }
}

// ---------------------------------------------------------------- writing

TEST(LineEditorTest, KeysMoveSelectAndErase) {
  struct Row {
    const char* what;
    std::vector<Typed> typed;
    const char32_t* text;
    std::size_t caret;
  };
  const Typed left{.key = SDLK_LEFT}, back{.key = SDLK_BACKSPACE}, selectLeft{.key = SDLK_LEFT, .shift = true};
  for (const Row& row : std::initializer_list<Row>{
           {"writing at the caret", {left, {"d"}}, U"Mia & Cdo", 8},
           {"a letter of several bytes", {{"é"}, back, back}, U"Mia & C", 7},
           {"writing over a selection", {selectLeft, selectLeft, {"X"}}, U"Mia & X", 7},
           {"leaving a selection", {selectLeft, selectLeft, left, {"X"}}, U"Mia & XCo", 7},
           {"a word back", {{.key = SDLK_BACKSPACE, .control = true}}, U"Mia & ", 6},
           {"from the beginning", {{.key = SDLK_HOME}, back, {.key = SDLK_DELETE}}, U"ia & Co", 0},
           {"no more than the limit", {{"123\n456"}}, U"Mia & Co12", 10},
       }) {
    LineEditor editor;
    editor.most = 10;
    editor.Set(U"Mia & Co");
    for (const Typed& typed : row.typed) editor.Take(typed);
    EXPECT_TRUE(editor.text == row.text) << row.what;
    EXPECT_EQ(editor.caret, row.caret) << row.what;
  }
}

TEST_F(ControlTest, AFieldTakesTextWhileItHasTheFocusAndTellsItsEnd) {
  SceneObject& object = Add(canvas, "field", {-100, -20, 200, 40});
  SceneObject& label = object.AddChild("label");
  label.AddPane().SetSize({180, 40});
  InputField& field = object.Add<InputField>();
  field.label = label.Add<Text>();
  field.label->align = Align::Left;
  std::string ended;
  const Connection connection = field.Ended.Connect([&](const std::string& text) { ended = text; });
  const auto type = [&](const char* text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    std::string(text).copy(event.text.text, sizeof event.text.text - 1);
    input.BeginFrame();
    input.Take(event);
    Frames(1);
  };
  type("lost");
  Drag({{0, 0}});
  EXPECT_TRUE(field.IsEditing());
  type("A name that is longer");
  type(" than its field");
  EXPECT_EQ(field.label->text, "A name that is longer than its field");
  EXPECT_LT(label.transform.LocalPosition().x, -50);  // moved, so that the caret is seen
  EXPECT_EQ(ended, "");
  Drag({{0, 0}});
  Drag({{0, 0}});  // pressed twice, the word is taken
  type("x");
  EXPECT_LT(field.Value().size(), 36u);
  EXPECT_EQ(std::ranges::count(field.Value(), ' '), 7);
  field.SetValue("A name that is longer than its field");
  Drag({{0, 300}});
  EXPECT_FALSE(field.IsEditing());
  EXPECT_EQ(ended, "A name that is longer than its field");
  EXPECT_EQ(label.transform.LocalPosition().x, 0);
}

TEST_F(ControlTest, ADropDownOffersItsOptionsUntilOneIsChosenOrItIsLeft) {
  SceneObject& object = Add(canvas, "choice", {-50, 0, 100, 40});
  SceneObject& list = Add(object, "list", {-50, -200, 100, 150});
  SceneObject& item = Add(list, "item", {-50, 0, 100, 50});
  item.Add<Button>();
  item.AddChild("text").AddPane();
  Text& label = item.At("text")->Add<Text>();
  list.Add<VerticalLayout>();
  object.SetActive(false);
  DropDown& choice = object.Add<DropDown>();
  choice.list = list;
  choice.item = item;
  choice.SetOptions({"one", "two", "three"});
  object.SetActive(true);
  int changed = -1;
  const Connection connection = choice.Changed.Connect([&](int value) { changed = value; });

  Drag({{0, 20}});
  Frames(1);
  EXPECT_TRUE(list.IsActive());
  EXPECT_EQ(label.text, "");
  Drag({{0, -100}});
  EXPECT_EQ(changed, 1);
  EXPECT_FALSE(list.IsActive());
  Drag({{0, 20}});
  Drag({{0, 300}});
  EXPECT_FALSE(list.IsActive());
  EXPECT_EQ(list.Children().size(), 1u);
}

}  // namespace
}  // namespace engine
