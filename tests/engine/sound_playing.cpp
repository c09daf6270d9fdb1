#include <cmath>
#include <cstdlib>
#include <thread>

#include "engine/device/Log.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

constexpr const char* data = "tests/engine/sound_data";  // sine tones at half of full loudness: 0.5 s and 3 s

class SoundTest : public testing::Test {
 protected:
  // The loudest sample of the next so many seconds.
  float Peak(double seconds) {
    std::vector<StereoSample> heard(static_cast<std::size_t>(seconds * 44100));
    sound.Mix(heard);
    float peak = 0;
    for (const auto& sample : heard) peak = std::max({peak, std::abs(sample.left), std::abs(sample.right)});
    sound.Update(0);
    return peak;
  }
  Sound sound{data, Sound::Output::Frames};
  SoundPlayer player{sound};
};

// p plays, a pauses, s stops, dots let a tenth of a second pass.
TEST_F(SoundTest, APlayerGoesThroughItsStates) {
  const struct {
    const char* steps;
    bool loop;
    bool playing;
    float heard;  // in the tenth of a second that follows
  } cases[] = {
      {"", false, false, 0},          {"p", false, true, 0.5f},         {"pa.", false, false, 0},
      {"pa.p", false, true, 0.5f},    {"ps.", false, false, 0},         {"ps.p", false, true, 0.5f},
      {"p......", false, false, 0},   {"p......", true, true, 0.5f},    {"p...a....p", false, true, 0.5f},
      {"p...p...", false, true, .5f}, {"p...a.p...", false, false, 0},  {"p......p", false, true, 0.5f},
      {"a", false, false, 0},         {"pa.s.p...", false, true, 0.5f},
  };
  for (const char* clip : {"short", "none"}) {
    for (const auto& [steps, loop, playing, heard] : cases) {
      const bool exists = clip[0] == 's';
      SoundPlayer one(sound);
      one.SetClip(sound.Clip(clip));
      one.SetSettings({.loop = loop});
      for (const char* step = steps; *step; ++step) {
        if (*step == 'p') one.Play();
        if (*step == 'a') one.Pause();
        if (*step == 's') one.Stop();
        if (*step == '.') Peak(0.1);
      }
      EXPECT_EQ(one.IsPlaying(), playing && exists) << clip << " " << steps;
      EXPECT_NEAR(Peak(0.1), exists ? heard : 0, 0.02) << clip << " " << steps;
      one.Stop();
      Peak(0.1);
    }
  }
}

TEST_F(SoundTest, FadesRiseAndFallEvenly) {
  player.SetClip(sound.Clip("long"));
  player.SetSettings({.layer = "Music", .loop = true});
  player.Play(1);
  for (const float level : {0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.0f}) EXPECT_NEAR(Peak(0.2), level * 0.25f, 0.01);
  player.Stop(1);
  EXPECT_FALSE(player.IsPlaying());
  for (const float level : {1.0f, 0.8f, 0.6f, 0.4f, 0.2f, 0.0f}) EXPECT_NEAR(Peak(0.2), level * 0.25f, 0.01);
}

TEST_F(SoundTest, VolumesAndMutesMultiplyAndTimeGoesOnUnderAMute) {
  player.SetClip(sound.Clip("short"));
  player.Play();
  sound.SetLayerVolume("Main", 0.5);
  player.SetSettings({.volume = 0.5});
  Peak(0.05);
  EXPECT_NEAR(Peak(0.05), 0.125, 0.01);
  sound.SetLayerMuted("Main", true);
  Peak(0.05);
  EXPECT_EQ(Peak(0.4), 0);
  EXPECT_FALSE(player.IsPlaying());
}

TEST_F(SoundTest, ALoopHasNoGapAndNoStep) {
  for (const char* clip : {"short", "long"}) {  // decoded and streamed
    player.SetClip(sound.Clip(clip));
    player.SetSettings({.loop = true});
    player.Play();
    std::vector<StereoSample> heard(44100 * 7);
    sound.Mix(heard);
    float step = 0;
    for (std::size_t i = 1000; i + 1 < heard.size(); ++i) {
      step = std::max(step, std::abs(heard[i + 1].left - heard[i].left));
    }
    EXPECT_LT(step, 0.05) << clip;  // the sine itself has steps of 0.031
    EXPECT_TRUE(player.IsPlaying());
  }
}

TEST_F(SoundTest, OneShotsOverlapAndStopByName) {
  sound.PlayOnce("short");
  Peak(0.1);
  sound.PlayOnce("short");
  player.SetClip(sound.Clip("Sounds/short"));
  player.Play();
  sound.PlayOnce("long");
  sound.StopAll("short");
  EXPECT_FALSE(player.IsPlaying());
  Peak(0.02);
  EXPECT_NEAR(Peak(0.1), 0.25, 0.01) << "only the other sound is left";
}

TEST(SoundDevice, ItsAbsenceIsToldOnceAndTimeGoesOn) {
  setenv("SDL_AUDIODRIVER", "nothing of the kind", 1);
  int warnings = 0;
  const auto heard = LogWritten().Connect([&](LogLevel, const std::string&) { ++warnings; });
  Sound sound(data, Sound::Output::Speakers);
  SoundPlayer player(sound);
  player.SetClip(sound.Clip("short"));
  player.Play();
  sound.Update(0.4);
  EXPECT_TRUE(player.IsPlaying());
  sound.Update(0.2);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(warnings, 1);
}

TEST(SoundDevice, PlaysOnAThreadOfItsOwn) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Sound sound(data, Sound::Output::Speakers);
  SoundPlayer player(sound);
  player.SetClip(sound.Clip("short"));
  player.Play();
  for (int i = 0; i < 300 && player.IsPlaying(); ++i) {
    player.SetSettings({.volume = 0.5f});
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    sound.Update(0);
  }
  EXPECT_FALSE(player.IsPlaying());
}

}  // namespace
}  // namespace engine
