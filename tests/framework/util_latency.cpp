#include "framework/util/Latency.h"
#include "kernel_game.h"

namespace framework {
namespace {

TEST_F(KernelGame, OneSlowAnswerOfTenDoesNotCount) {
  LatencyData latency(world.clock);
  for (int sample = 0; sample < LatencyData::NUM_OF_SAMPLES; ++sample) {
    EXPECT_FALSE(latency.IsFinished());
    latency.StartSample();
    Frames(sample == 3 ? 8 : 2);
    latency.EndSample();
  }
  EXPECT_TRUE(latency.IsFinished());
  EXPECT_NEAR(latency.CalcLatency(), world.clock.Delta(), 0.001);
}

}  // namespace
}  // namespace framework
