#include <filesystem>

#include "engine/device/Files.h"
#include "tests/engine/Drawing.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// Shaders of its own, in a folder that goes with the test.
class MaterialTest : public testing::Test {
 protected:
  MaterialTest() {
    fs::create_directories(folder);
    for (const char* name : {"fill.vert", "fill.frag"})
      fs::copy_file(fs::path("content/shaders") / name, folder / name, fs::copy_options::overwrite_existing);
    WriteFile(folder / "tone.frag",
              "uniform vec4 _Color;\nuniform float _Light;\nout vec4 oColor;\n"
              "void main() {\n  oColor = vec4(_Color.rgb * _Light, 1.);\n#ifdef INVERT\n  oColor.rgb = 1. - "
              "oColor.rgb;\n#endif\n}\n");
    WriteFile(folder / "broken.frag", "out vec4 oColor;\n\nvoid main() { oColor = nothing; }\n");
    WriteFile(folder / "shaders.json", R"({
      "fill": {},
      "tone": {"vertex": "fill", "keywords": ["INVERT"], "queue": 2450, "values": {"_Light": 1, "_Color": "red"}},
      "broken": {"vertex": "fill"}
    })");
  }
  ~MaterialTest() override { fs::remove_all(folder); }

  Pixel Look(const Material& material) {
    graphics.Clear({0, 0, 0, 1});
    graphics.Fill(*graphics.White(), material);
    return graphics.Read(0, 0, 1, 1).At(0, 0);
  }

  fs::path folder = fs::temp_directory_path() / ("shaders" + std::to_string(getpid()));
  Window window{{.title = "test", .width = 8, .height = 8}};
  Graphics graphics{window, folder};
};

TEST_F(MaterialTest, ABrokenShaderNamesItsFileAndLine) {
  try {
    Look(Material("broken"));
    ADD_FAILURE() << "it was taken";
  } catch (const Shader::Fault& fault) {
    EXPECT_NE(std::string(fault.what()).find("broken.frag:3"), std::string::npos) << fault.what();
  }
  EXPECT_THROW(Material("unheard-of"), Shader::Fault);
}

TEST_F(MaterialTest, CopiesAreIndependentAndKeywordsChooseTheProgram) {
  Material first("tone");
  first.name = "mat_002";
  Material second = first;
  second.SetFloat("_Light", 0);
  second.EnableKeyword("INVERT");
  EXPECT_EQ(second.name, "mat_002");
  EXPECT_EQ(Look(first), (Pixel{255, 0, 0, 255}));
  EXPECT_EQ(Look(second), (Pixel{255, 255, 255, 255}));
  second.DisableKeyword("INVERT");
  EXPECT_EQ(Look(second), (Pixel{0, 0, 0, 255}));
}

TEST_F(MaterialTest, AnotherShaderKeepsAllValues) {
  Material material("fill");
  EXPECT_FALSE(material.Has("_Light"));
  material.SetMainColor({0, 1, 0, 1});
  material.SetFloat("_Unknown", 3);
  material.SetShader("tone");
  EXPECT_TRUE(material.Has("_Light"));
  EXPECT_EQ(material.Queue(), 2450);
  EXPECT_EQ(material.GetInt("_Unknown"), 3);
  EXPECT_EQ(Look(material), (Pixel{0, 255, 0, 255}));
}

TEST(HueTest, DyeingKeepsLightsAndShadows) {
  const Color brown{.6f, .4f, .2f};
  const HueChange blue{.hue = {0, 0, 1}};
  const Color dyed = blue.Apply(brown);
  EXPECT_NEAR(dyed.b, .6f, .01f);
  EXPECT_NEAR(dyed.r, .2f, .01f);
  EXPECT_NEAR(dyed.g, .2f, .01f);
  const HueChange own{.hue = brown};
  EXPECT_NEAR(own.Apply(brown).g, brown.g, .01f);
  const HueChange black{.hue = {1, 0, 0}, .saturMin = 1.1f, .saturRatio = .01f, .lightMax = .01f, .lightRatio = .5f};
  EXPECT_LT(black.Apply(brown).r, .02f);
}

}  // namespace
}  // namespace engine
