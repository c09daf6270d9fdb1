// What an idle world costs a frame: sleeping routines, and objects whose update does nothing.
#include "bench/Measure.h"
#include "engine/frame/World.h"

using namespace engine;

namespace {

class Idle : public Component {
 public:
  Routine Sleep() { co_await Seconds{1e6f}; }

 protected:
  void OnUpdate(float) override {}
};

}  // namespace

BENCH(frame) {
  {
    World world;
    Idle& host = world.AddObject("host").Add<Idle>();
    for (int i = 0; i < 10'000; ++i) host.StartRoutine(host.Sleep());
    bench::Measure("10,000 sleeping routines", 300, [&](int) { world.RunFrame(0.03f); });
  }
  World world;
  for (int i = 0; i < 5'000; ++i) world.AddObject("object").Add<Idle>();
  bench::Measure("5,000 objects that update", 300, [&](int) { world.RunFrame(0.03f); });
  return 0;
}
