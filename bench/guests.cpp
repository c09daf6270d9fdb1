// spoolbench guests: what it takes to dress somebody by chance, and to fill the hall with sixty different people.
#include "bench/Game.h"
#include "engine/draw/Shade.h"
#include "engine/object/Template.h"
#include "game/fashionshow/runway/Audience.h"

BENCH(guests) {
  bench::Game game("guests");
  engine::World& world = game.world;
  auto& looks = game.Get<game::ShapingRoleData>();
  auto& strangers = game.Get<game::Strangers>();
  engine::Random random(1);
  for (int i = 0; i < 30; ++i) looks.CreateTempRole(strangers.Anybody(random), "warm", nullptr)->Object().Destroy();
  constexpr int people = 60;
  double start = bench::Clock(CLOCK_PROCESS_CPUTIME_ID), thread = bench::Clock(CLOCK_THREAD_CPUTIME_ID);
  for (int i = 0; i < people; ++i) {
    auto* somebody = looks.CreateTempRole(strangers.Anybody(random), "one", nullptr);
    somebody->Object().Get<engine::Shade>()->Settle(engine::Sky::Part);
    somebody->Object().Destroy();
  }
  std::printf("somebody by chance   %6.2f ms this thread   %6.2f ms all\n",
              (bench::Clock(CLOCK_THREAD_CPUTIME_ID) - thread) * 1e3 / people,
              (bench::Clock(CLOCK_PROCESS_CPUTIME_ID) - start) * 1e3 / people);

  engine::SceneObject& stage = world.assets->Load<engine::Template>("3Dscene01")->Instantiate(nullptr);
  auto& audience = world.AddObject("audience").Add<game::RunwayAudience>();
  const double began = bench::Clock(CLOCK_MONOTONIC);
  start = bench::Clock(CLOCK_PROCESS_CPUTIME_ID), thread = bench::Clock(CLOCK_THREAD_CPUTIME_ID);
  audience.RandomAllAudience(stage, people);
  while (!audience.IsSeated()) world.RunFrame(1 / 30.f);
  std::printf("%zu guests   %6.2f ms to wait   %6.2f ms this thread   %6.2f ms all\n",
              stage.FindAll<engine::Spectator>().size(), (bench::Clock(CLOCK_MONOTONIC) - began) * 1e3,
              (bench::Clock(CLOCK_THREAD_CPUTIME_ID) - thread) * 1e3,
              (bench::Clock(CLOCK_PROCESS_CPUTIME_ID) - start) * 1e3);
  const auto& cards = *stage.Find<engine::Spectator>()->cards;
  std::printf("%zu cards on %d x %d\n", cards.cards.size(), cards.picture->Width(), cards.picture->Height());
  if (count > 1) cards.picture->Pixels().Save(values[1]);
  return 0;
}
