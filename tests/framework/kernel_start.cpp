#include "framework/kernel/Contexts.h"
#include "framework/kernel/GameInitializer.h"
#include "framework/kernel/Signals.h"
#include "kernel_game.h"

namespace framework {
namespace {

class KernelStart : public KernelGame {};

TEST_F(KernelStart, BringsTheGameToItsOpeningScene) {
  Start(world);
  Frames(10);
  for (const std::string& line : log->lines) std::puts(line.c_str());
  EXPECT_EQ(world.scenes.Current(), "Cover");
}

}  // namespace
}  // namespace framework
