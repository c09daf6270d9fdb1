#include "engine/frame/World.h"
#include "game/foundation/AudioData.h"
#include "tests/framework/kernel_game.h"

namespace game {
namespace {

TEST(GameAudioTest, TheRunwayNeverPlaysTheSameTrackTwiceInARowNotEvenAfterARestart) {
  engine::World world;
  engine::Context& context = world.contexts.Add("game");
  context.BindValue<engine::Preferences>(std::make_shared<framework::MemoryPreferences>());
  context.BindValue(std::make_shared<engine::Random>(1u));
  context.Bind<framework::QVPreferences>();
  PavoAudioID last = PavoAudioID::None;
  for (int run = 0; run < 20; ++run) {
    const auto music = context.Make<GameAudioData>();
    for (int show = 0; show < 3; ++show) {
      const PavoAudioID next = music->GetSceneBgMusicID(PavoSceneID::TShow);
      EXPECT_NE(next, last);
      EXPECT_TRUE(music->GetAudioName(next).starts_with("bgm/show_music_"));
      last = next;
    }
  }
}

}  // namespace
}  // namespace game
