#include "game/diy/board/DrawingCanvas.h"
#include "tests/engine/Drawing.h"

namespace game {
namespace {

using engine::Image;
using Kind = DrawingMark::Kind;

class Paper : public engine::Drawing {
 protected:
  // Until everything on it has come to rest.
  static Image Look(DrawingCanvas& canvas) {
    for (int frame = 0; frame < 300; ++frame) canvas.Advance(1 / 30.f);
    Image look = canvas.Picture()->Pixels();
    canvas.Picture()->DropPixels();
    return look;
  }
  void Draw(DrawingHistory& history) const {
    history.Add({.kind = Kind::Line, .color = {.9f, .2f, .3f}, .stroke = {{5, 5, 0}, {40, 30, 0}, {70, 10, 0}}});
    history.Newest().drips.push_back({.from = {40, 30, 0}, .length = 20, .startWidth = 5, .endWidth = 2, .speed = 3});
    history.Add({.kind = Kind::Stamp, .size = 24, .sprite = heart, .angle = 12, .stroke = {{40, 30, 0}}});
    history.Add({.kind = Kind::Stitches, .color = {.2f, .2f, .9f}, .size = 4, .stroke = {{10, 60, 0}, {75, 20, 0}}});
  }

  std::shared_ptr<engine::Sprite> heart = std::make_shared<engine::Sprite>(Plain({255, 128, 0, 180}));
  DrawingHistory history;
};

TEST_F(Paper, LooksTheSameToThePixelAfterTakingBackAndDoingAgain) {
  Image lines(64, 64, white);
  for (int at = 0; at < 64; ++at) lines.At(at, 32) = black;
  struct Case {
    const Image* lines;
    DrawingMark extra;
  };
  const Case cases[] = {{nullptr, {.kind = Kind::Ground, .color = {1, .9f, .4f}}},
                        {&lines, {.kind = Kind::Area, .color = {1, .9f, .4f}, .area = 1}}};
  for (const Case& each : cases) {
    history.Clean();
    DrawingCanvas canvas(history, 80, 100, each.lines);
    const Image empty = Look(canvas);
    Draw(history);
    history.Add(each.extra);
    const Image drawn = Look(canvas);
    EXPECT_NE(drawn.Pixels(), empty.Pixels());
    while (history.Undo()) EXPECT_NE(Look(canvas).Pixels(), drawn.Pixels());
    EXPECT_EQ(Look(canvas).Pixels(), empty.Pixels());
    while (history.Redo()) canvas.Advance(1 / 30.f);
    EXPECT_EQ(Look(canvas).Pixels(), drawn.Pixels());
    DrawingCanvas opened(history, 80, 100, each.lines);
    EXPECT_EQ(Look(opened).Pixels(), drawn.Pixels()) << "opened anew";
  }
}

TEST_F(Paper, ForgetsWhatWasTakenBackOnceSomethingNewIsDrawn) {
  Draw(history);
  history.Undo();
  history.Undo();
  history.Add({.stroke = {{1, 1, 0}}});
  EXPECT_FALSE(history.CanRedo());
  EXPECT_EQ(history.Active().size(), 2);
}

TEST_F(Paper, TakesALongLineBackAsAWhole) {
  Draw(history);
  for (int part = 0; part < 3; ++part) history.Add({.stroke = {{1, 1, 0}}, .continues = part > 0});
  history.Undo();
  EXPECT_EQ(history.Active().size(), 3);
  history.Redo();
  EXPECT_EQ(history.Active().size(), 6);
  while (history.Undo()) {
  }
  history.Redo();
  EXPECT_EQ(history.Active().size(), 1);
}

// A heart at the left edge is half there and half at the right one.
TEST_F(Paper, RepeatsWithoutASeam) {
  DrawingCanvas canvas(history, 80, 80);
  history.Add({.kind = Kind::Stamp, .size = 20, .sprite = heart, .stroke = {{0, 40, 0}}});
  const Image look = Look(canvas);
  EXPECT_GT(look.At(2, 40).a, 0);
  EXPECT_GT(look.At(77, 40).a, 0);
  EXPECT_EQ(look.At(40, 40).a, 0);
}

// A gap in a line joins what lies on both sides of it, and one area is missing.
TEST(ColouringBook, HasAllItsAreasBetweenClosedLines) {
  const std::map<std::string, int> areas = {{"balloon", 13}, {"butterfly", 16}, {"cupcake", 15}, {"fish", 17},
                                            {"gown", 14},    {"handbag", 16},   {"hat", 27},     {"kitten", 16},
                                            {"machine", 14}, {"owl", 20},       {"parasol", 14}, {"snail", 22},
                                            {"sneaker", 13}, {"sundae", 15},    {"unicorn", 21}, {"workshop", 25}};
  for (const auto& file : std::filesystem::directory_iterator("content/art/colouring")) {
    const std::string name = file.path().stem();
    const LineArt art(Image::Load("build/data/resources/art/colouring/" + name + ".png"));
    ASSERT_TRUE(areas.contains(name)) << name << ": count its areas";
    EXPECT_EQ(art.Areas(), areas.at(name)) << name;
    EXPECT_EQ(art.AreaAt({.01f, .01f}), art.AreaAt({.99f, .99f})) << name << ": around it is one area";
  }
}

}  // namespace
}  // namespace game
