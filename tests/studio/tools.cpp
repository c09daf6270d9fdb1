#include "engine/frame/World.h"
#include "studio/core/Values.h"
#include "studio/tools/Colors.h"
#include "studio/tools/Curves.h"
#include "studio/tools/Transforms.h"

namespace studio {
namespace {

void ExpectNear(const glm::vec3& a, const glm::vec3& b, const char* what = "") {
  EXPECT_LT(glm::length(a - b), 1e-3f) << what << ": " << a.x << ' ' << a.y << ' ' << a.z;
}

TEST(ToolsTest, APoseOfTheWorldFitsBelowAnyParent) {
  World world;
  const auto make = [&](float scale) -> Transform& {
    SceneObject& parent = world.AddObject("parent");
    parent.transform.SetLocalScale(glm::vec3(scale));
    parent.transform.SetLocalEuler({0, 30 * scale, 0});
    return parent.AddChild("child").transform;
  };
  Transform &from = make(2), &to = make(5);
  from.SetLocalPosition({1, 2, 3});
  from.SetLocalEuler({10, 20, 30});
  from.SetLocalScale({1, 2, 1});
  PavoTransformInfo::Of(from, false).ApplyToTransform(to);
  ExpectNear(to.Position(), from.Position(), "position");
  ExpectNear(to.Euler(), from.Euler(), "angles");
  ExpectNear(to.Scale(), from.Scale(), "scale");

  Set_Y(to, 9);
  AddLocal_X(from, 1);
  EXPECT_NEAR(to.Position().y, 9, 1e-4);
  ExpectNear(from.LocalPosition(), {2, 2, 3});
}

TEST(ToolsTest, ColorsSurviveTheWayThroughTheirHue) {
  using namespace PavoColorConvert;
  ExpectNear(Rgb2Hsl({1, 0, 0, 1}), {0, 1, 0.5f}, "red");
  ExpectNear(Rgb2Hsl({0.5f, 0.5f, 0.5f, 1}), {0, 0, 0.5f}, "grey");
  for (const Color& color :
       {Color{1, 0, 0, 1}, {0.2f, 0.7f, 0.4f, 1}, {0.9f, 0.3f, 0.6f, 1}, {0, 0, 0, 1}, {1, 1, 1, 1}}) {
    const Color back = Hsl2Rgb(Rgb2Hsl(color));
    ExpectNear({back.r, back.g, back.b}, {color.r, color.g, color.b}, "and back");
  }
  using namespace PavoColorBlend;
  const Color green = ReplaceHue({0.8f, 0.2f, 0.2f, 1}, Color{0, 1, 0, 1});
  ExpectNear({green.r, green.g, green.b}, {0.2f, 0.8f, 0.2f});
  const Color grey = ReplaceHue({0.5f, 0.5f, 0.5f, 1}, 0.7f);
  ExpectNear({grey.r, grey.g, grey.b}, {0.5f, 0.5f, 0.5f});
  const Color tinted = ReplaceHue({0.5f, 0.5f, 0.5f, 1}, 0, {0.2f, 1, 0.4f});
  ExpectNear({tinted.r, tinted.g, tinted.b}, {0.5f, 0.3f, 0.3f}, "a pale colour made stronger");
}

TEST(ToolsTest, ACurveRunsThroughItsInnerPoints) {
  const glm::vec3 points[] = {{0, 0, 0}, {1, 0, 0}, {2, 5, 0}, {3, 0, 1}, {4, 0, 0}};
  ExpectNear(PavoBezierPath::InterpPoint(points, 0), points[1]);
  ExpectNear(PavoBezierPath::InterpPoint(points, 0.5f), points[2]);
  ExpectNear(PavoBezierPath::InterpPoint(points, 1), points[3]);
  ExpectNear(PavoBezierPath::InterpPoint(points, -1), points[1]);
}

TEST(ToolsTest, SmallStepsAddUpToAChange) {
  PavoDetectableFloatValue value(1, -0.1f);
  std::vector<float> told;
  value.onValueChanged = [&](float now) { told.push_back(now); };
  for (const float next : {1.05f, 1.12f, 1.05f, 1.0f}) value.SetValue(next);
  EXPECT_EQ(told, (std::vector{1.12f, 1.0f}));
}

}  // namespace
}  // namespace studio
