#include "engine/assets/Assets.h"
#include "engine/draw/DrawTypes.h"
#include "engine/draw/EarlyPictures.h"
#include "tests/TemporaryFolder.h"
#include "tests/engine/Drawing.h"

namespace engine {
namespace {

using TextureTest = Drawing;

TEST(ImageTest, PicturesSurviveTheirFiles) {
  Image image(7, 5, {10, 200, 30, 255});
  image.At(6, 0) = {1, 2, 3, 0};  // colour under nothing counts too: stickers are edited further
  image.At(0, 4) = {200, 100, 50, 77};
  const Image png = Image::Decode(image.EncodePng());
  ASSERT_EQ(png.Width(), 7);
  EXPECT_EQ(png.Pixels(), image.Pixels());

  Image plain(16, 16, {10, 200, 30, 255});
  for (int x = 0; x < 16; ++x)
    for (int y = 0; y < 8; ++y) plain.At(x, y) = {240, 240, 240, 255};
  const Image jpeg = Image::Decode(plain.EncodeJpeg(95));
  EXPECT_NEAR(jpeg.At(8, 2).r, 240, 6);
  EXPECT_NEAR(jpeg.At(8, 13).r, 10, 6);
}

TEST(ImageTest, BrokenPicturesAreRefusedWithAReason) {
  const std::string whole = Image(30, 30).EncodePng();
  for (const std::string& bytes :
       {std::string(), std::string("GIF89a"), whole.substr(0, 60), std::string("\xFF\xD8\xFF\xE0junk")})
    EXPECT_THROW(Image::Decode(bytes), Image::Fault) << bytes.size();
  try {
    Image::Load("content/shaders/sprite.vert");
    ADD_FAILURE();
  } catch (const Image::Fault& fault) {
    EXPECT_NE(std::string(fault.what()).find("sprite.vert"), std::string::npos);
  }
}

TEST(ImageTest, SamplingRunsBetweenPixelsAndStopsAtTheEdges) {
  Image image(2, 1, {0, 0, 0, 255});
  image.At(1, 0) = {255, 255, 255, 255};
  EXPECT_FLOAT_EQ(image.Sample(0, .5f).r, 0);
  EXPECT_FLOAT_EQ(image.Sample(.5f, .5f).r, .5f);
  EXPECT_FLOAT_EQ(image.Sample(1, .5f).r, 1);
}

TEST_F(TextureTest, WrittenPixelsShowAfterTheUpload) {
  const auto texture = Plain(red);
  const auto look = [&] {
    graphics.Fill(*texture);
    return graphics.Read().At(3, 3);
  };
  texture->Pixels().At(0, 0) = green;
  EXPECT_EQ(look(), red);
  texture->Upload();
  EXPECT_EQ(look(), green);
}

TEST_F(TextureTest, ATargetCanBeReadAndTheOneBeforeIsBack) {
  for (const int samples : {1, 4}) {
    RenderTexture::Options options;
    options.samples = samples;
    auto target = graphics.Borrow(20, 10, options);
    const RenderTexture* first = target.get();
    graphics.Clear({0, 0, 1, 1});
    {
      const TargetScope scope(target.get());
      graphics.Clear({0, 0, 0, 0});
      graphics.SetViewport({0, 0, .5f, .5f});
      graphics.Clear({1, 0, 0, 1});
      EXPECT_EQ(graphics.Read(9, 4, 2, 2).At(0, 0), red);
    }
    EXPECT_EQ(graphics.Read().At(0, 0), blue);
    EXPECT_EQ(target->Pixels().At(9, 4), red);
    EXPECT_EQ(target->Pixels().At(10, 5), Pixel{});
    target = nullptr;
    EXPECT_EQ(graphics.Borrow(20, 10, options).get(), first);
  }
}

TEST_F(TextureTest, TheWindowCanBeResized) {
  window.Resize(100, 30);
  graphics.SetTarget(nullptr);
  graphics.Clear({0, 1, 0, 1});
  const Image seen = graphics.Read();
  ASSERT_EQ(seen.Width(), 100);
  EXPECT_EQ(seen.At(99, 29), green);
}

// Whether they were read before or not, and whatever has become of their files.
TEST_F(TextureTest, PicturesOfASceneThatOpensSoonAreThoseThatItWouldLoad) {
  const TemporaryFolder folder;
  const auto put = [&](const char* file, std::string_view bytes) { WriteFile(folder.path / file, bytes); };
  put("scenes/Cover.json", R"({"children": [{"sprite": "art/sky"}, {"sprite": "art/torn"}, {"sprite": "art/gone"}]})");
  put("resources/art/sky.png", Image(2, 3, {1, 2, 3, 255}).EncodePng());
  put("resources/art/torn.png", Image(40, 30).EncodePng().substr(0, 50));
  Assets assets(folder.path);
  AddDrawLoaders(assets);
  EXPECT_EQ(assets.Find<EarlyPictures>("Nowhere"), nullptr);
  ASSERT_NE(assets.Find<EarlyPictures>("Cover"), nullptr);
  for (const bool again : {false, true}) {
    const auto sky = assets.Load<Texture>("art/sky");
    ASSERT_NE(sky, nullptr) << again;
    EXPECT_EQ(sky->Pixels().At(1, 2), (Pixel{1, 2, 3, 255}));
    EXPECT_EQ(assets.Load<Texture>("art/torn"), nullptr);
    EXPECT_EQ(assets.Load<Texture>("art/gone"), nullptr);
    assets.Clear();
  }
}

}  // namespace
}  // namespace engine
