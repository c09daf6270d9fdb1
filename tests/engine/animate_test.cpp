/*
 * Checks playback, controllers, clip files, the Animator component, skirts and spring bones
 * against numbers that can be worked out by hand. The playback tests share the clips of
 * MakeController, whose ranges of x lie far apart, so one coordinate tells which clip shows, how
 * far it has come and whether two are mixed. Skirt tests call Solve with a time step, while the
 * Animator and SpringBone tests run frames of a World. Skirt and spring carry their state from
 * step to step, so the order of those calls is part of the test.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/animate/Animator.h"
#include "engine/animate/Skirt.h"
#include "engine/animate/SpringBone.h"
#include "engine/frame/World.h"

namespace engine {
namespace {

using Names = std::vector<std::string>;

// Three clips that move a thing along x: `a` from 0 to 1 and `b` from 10 to 11 in 2 s, both repeating, and `end` from
// 20 to 21 in 1 s.
std::shared_ptr<AnimatorController> MakeController(const std::string& more = "") {
  // The text stays open at its end: `more` goes in before the last brace, so it must begin with a
  // comma. The order of the clips matters as well, since a test below finds `b` at index 1 and
  // `end` at the back.
  const std::string text = R"({"flags": {"stop": false}, "triggers": ["open"],
    "states": {"a": {"to": [{"state": "end", "when": "stop"}]}, "b": {}, "end": {"to": [{"state": "b", "after": 1}]}},
    "any": [{"state": "b", "when": "open"}],
    "clips": {
      "a": {"wrap": "Loop", "tracks": {"thing": {"position": [[0, 0, 0, 0], [2, 1, 0, 0, "linear"]]}},
            "events": [[0, "begin"], [0.5, "early"], [1.5, "late"]]},
      "b": {"wrap": "Loop", "tracks": {"thing": {"position": [[0, 10, 0, 0], [2, 11, 0, 0, "linear"]]}}},
      "end": {"tracks": {"thing": {"position": [[0, 20, 0, 0], [1, 21, 0, 0, "linear"]]}}, "events": [[1, "done"]]}})" +
                           more + "}";
  Reading reading;
  // Unknown keys are reported too, so a misspelt key in the text above fails the test instead of
  // being passed over.
  reading.unknownKeys = true;
  auto controller = std::make_shared<AnimatorController>(Json::Parse(text), [](auto&) { return nullptr; }, reading);
  for (const auto& problem : reading.problems) ADD_FAILURE() << problem.line << ": " << problem.what;
  return controller;
}

// Reads the first slot only, which is enough as each clip moves nothing but the position of
// `thing`.
float PlaceOf(Playback& playback) {
  return playback.Evaluate().slots.front().value.x;
}

TEST(Playback, FollowsItsTimes) {
  const struct {
    const char* rule;
    std::function<void(Playback&)> act;
    const char* state;
    // The time counts in lengths of the clip, not in seconds: .5 s of the 2 s clip `a` is .25, and
    // 5 s are 2.5, which shows the place .5. A fade of .1 into `b` lasts .1 of its 2 s, so after
    // .1 s it is halfway and the place is the mean of .05 and 10.05.
    float time, place;
    bool inTransition;
  } cases[] = {
      {"it begins in the first state", [](Playback& p) { p.Advance(.5f); }, "a", .25f, .25f, false},
      {"playing a state again restarts it", [](Playback& p) { p.Advance(.5f), p.Play("a"), p.Advance(.2f); }, "a", .1f,
       .1f, false},
      {"a state may begin anywhere", [](Playback& p) { p.Play("b", .5f), p.Advance(0); }, "b", .5f, 10.5f, false},
      {"time counts on through the passes", [](Playback& p) { p.Advance(5); }, "a", 2.5f, .5f, false},
      {"a fade lasts a share of the new state",
       [](Playback& p) { p.Advance(0), p.CrossFade("b", .1f), p.Advance(.1f); }, "b", .05f, (.05f + 10.05f) / 2, true},
      {"and then is over", [](Playback& p) { p.CrossFade("b", .1f), p.Advance(.2f); }, "b", .1f, 10.1f, false},
      {"an unknown state changes nothing", [](Playback& p) { p.Play("x"), p.Advance(.5f); }, "a", .25f, .25f, false},
      {"backwards", [](Playback& p) { p.SetSpeed(-1), p.Advance(.5f); }, "a", -.25f, .75f, false},
      {"standing still", [](Playback& p) { p.SetSpeed(0), p.Advance(9); }, "a", 0, 0, false},
      {"a set flag leads on", [](Playback& p) { p.Set("stop", true), p.Advance(0), p.Advance(.5f); }, "end", .5f, 20.5f,
       false},
      {"a state that does not repeat leads on at its end",
       [](Playback& p) { p.Play("end"), p.Advance(3), p.Advance(.5f); }, "b", .25f, 10.25f, false},
      {"a trigger set twice counts once",
       [](Playback& p) {
         // Advance(0) lets the trigger act without moving time. Were the second Set still waiting,
         // the next Advance would lead from `a` to `b` again.
         p.Set("open", true), p.Set("open", true), p.Advance(0);
         p.Play("a"), p.Advance(.5f);
       },
       "a", .25f, .25f, false},
  };
  for (const auto& row : cases) {
    // A new playback for each row, so no flag, trigger or time is left over from the one before.
    Playback playback(MakeController());
    row.act(playback);
    EXPECT_EQ(playback.State(), row.state) << row.rule;
    EXPECT_NEAR(playback.NormalizedTime(), row.time, 1e-5) << row.rule;
    EXPECT_NEAR(PlaceOf(playback), row.place, 1e-4) << row.rule;
    EXPECT_EQ(playback.InTransition(), row.inTransition) << row.rule;
  }
}

TEST(Playback, TellsEachEventOnceAPass) {
  const struct {
    const char* state;
    float speed;
    // Events are told when time reaches them, and the one at 0 with the first step, even at speed
    // 0. In the first row the second step of 0 does not tell `begin` again, and .5 s reaches
    // `early` exactly. Backwards, 1 s passes `late` at 1.5 of the pass before; 1.6 s more pass
    // `early`, `begin` and `late`.
    std::vector<float> steps;
    Names told;
  } cases[] = {
      {"a", 1, {0, 0, .5f, .4f}, {"begin", "early"}},
      {"a", 1, {1, 1, 1}, {"begin", "early", "late", "begin", "early"}},
      {"a", 1, {4.6f}, {"begin", "early", "late", "begin", "early", "late", "begin", "early"}},
      {"a", -1, {1, 1.6f}, {"begin", "late", "early", "begin", "late"}},
      {"a", 0, {1, 1}, {"begin"}},
      {"end", 1, {.5f, .5f}, {"done"}},
  };
  for (const auto& row : cases) {
    Playback playback(MakeController());
    playback.Play(row.state);
    playback.SetSpeed(row.speed);
    Names told;
    for (const float step : row.steps)
      for (std::string& name : playback.Advance(step)) told.push_back(std::move(name));
    EXPECT_EQ(told, row.told) << row.state << " at speed " << row.speed;
  }
}

TEST(Playback, BlendsCutsUnseenByTheGame) {
  // Here Play mixes for .2 s. When .1 s have gone the mix is half and half: `a` has run 1.1 s of 2
  // and stands at .55, `b` stands at 10.05. State and InTransition already answer as if the cut
  // were hard.
  Playback playback(MakeController(R"(, "cuts": 0.2)"));
  playback.Advance(1);
  playback.Play("b");
  playback.Advance(.1f);
  EXPECT_EQ(playback.State(), "b");
  EXPECT_FALSE(playback.InTransition());
  EXPECT_NEAR(PlaceOf(playback), (.55f + 10.05f) / 2, 1e-4);  // both run on
  // Settle ends the mix without moving time, so `b` alone is left at the same place.
  playback.Settle();
  EXPECT_NEAR(PlaceOf(playback), 10.05f, 1e-4);
}

TEST(AnimatorController, KeepsTheStatesNameWhenItsClipIsReplaced) {
  const auto shared = MakeController(R"(, "replaceable": true)");
  // The override goes into a copy, because the controller it was made from may serve other
  // playbacks.
  const auto own = std::make_shared<AnimatorController>(*shared);
  own->SetOverride("b", own->Clips().back());
  Playback playback(own);
  playback.Play("b");
  playback.Advance(.5f);
  EXPECT_EQ(playback.State(), "b");
  EXPECT_EQ(playback.CurrentClip()->name, "end");
  // The length comes from the replacing clip as well: .5 s is half of the 1 s of `end`, so x is
  // 20.5 and not 10.25.
  EXPECT_NEAR(PlaceOf(playback), 20.5f, 1e-4);
  EXPECT_EQ(own->Overrides()[1].base, "b");
  EXPECT_EQ(shared->Overrides()[1].clip, nullptr);  // the asset stays as it was
}

TEST(AnimatorController, NamesTheLineOfAFault) {
  // Each text breaks its line just before the fault: a state without a clip, a position key with
  // two coordinates, a way to a state that is not there, and a condition that is neither flag nor
  // trigger.
  const struct {
    const char* text;
    int line;
  } cases[] = {
      {"{\n\"states\": {\"a\": {}}}", 2},
      {"{\"clips\": {\"a\": {\"tracks\": {\"x\": {\n\"position\": [[0, 1, 2]]}}}}, \"states\": {\"a\": {}}}", 2},
      {"{\"clips\": {\"a\": {\"length\": 1}}, \"states\": {\"a\":\n{\"to\": [{\"state\": \"b\"}]}}}", 2},
      {"{\"clips\": {\"a\": {\"length\": 1}}, \"states\": {\"a\": {}}, \"any\":\n[{\"state\": \"a\", \"when\": "
       "\"x\"}]}",
       2},
  };
  for (const auto& [text, line] : cases) {
    Reading reading;
    AnimatorController(Json::Parse(text), [](auto&) { return nullptr; }, reading);
    // This must stop the test, since front() of an empty list is undefined.
    ASSERT_FALSE(reading.problems.empty()) << text;
    EXPECT_EQ(reading.problems.front().line, line) << reading.problems.front().what;
  }
}

TEST(ClipFile, IsRefusedUnlessItIsWhole) {
  Clip clip{"wave", 2, WrapMode::Loop, {}, {{1, "Clap"}}};
  // The turns are of unit length, as .6 and .8 square to .36 and .64. The last two have a negative
  // w, so signs that change in the file are put to the test.
  clip.tracks.push_back({{"arm", Property::Turn}, {{0, 0, 0, 1}, {.6f, 0, 0, -.8f}, {0, 0, 0, -1}}});
  clip.tracks.push_back({{"root", Property::Position}, {{1, 2, 3, 0}, {1, 2.5f, 3, 0}}});
  const std::string bytes = clip.Write();
  const auto read = Clip::Read(bytes);
  EXPECT_EQ(read->events.front().name, "Clap");
  EXPECT_NEAR(read->tracks[1].keys[1].y, 2.5f, 1e-4);
  // A quaternion and its negative are the same turn, so the dot product may come back as 1 or -1.
  EXPECT_NEAR(std::abs(glm::dot(read->tracks[0].keys[1], clip.tracks[0].keys[1])), 1, 1e-6);
  // Cuts the file after every possible count of bytes, from none to all but one; each piece must
  // throw rather than give half a clip.
  for (std::size_t size = 0; size < bytes.size(); ++size)
    EXPECT_THROW(Clip::Read(bytes.substr(0, size)), Clip::Fault) << size;
  EXPECT_THROW(Clip::Read(bytes + "x"), Clip::Fault);
}

class Panel : public Component {
 public:
  void OnOpened() { ++opened; }
  int opened = 0;
  // Makes OnOpened callable by name, which is how the clip event below reaches it.
  OPERATIONS(Panel, OnOpened)
};

TEST(Animator, RunsWhatItsClipsCallAndBeginsAnewWhenItWakes) {
  World world;
  world.types.Add<Panel>();
  SceneObject& object = world.AddObject("panel");
  SceneObject& thing = object.AddChild("thing");
  auto& panel = object.Add<Panel>();
  auto& animator = object.Add<Animator>();
  Reading reading;
  animator.SetController(std::make_shared<AnimatorController>(
      Json::Parse(R"({"triggers": ["open"],
    "states": {"closed": {"to": [{"state": "open", "when": "open"}]}, "open": {}},
    "clips": {"closed": {"length": 1, "tracks": {"thing": {"scale": [[0, 0]]}}},
              "open": {"tracks": {"thing": {"scale": [[0, 0], [0.5, 1]]}}, "events": [[0.5, "OnOpened"]]}}})"),
      [](auto&) { return nullptr; }, reading));
  // Ten frames are 1 s, twice the .5 s that `open` needs to reach full scale and its event.
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) world.RunFrame(.1f);
  };
  run(2);
  EXPECT_EQ(thing.transform.LocalScale().x, 0);
  animator.Set("open");
  run(10);
  EXPECT_EQ(panel.opened, 1);
  EXPECT_EQ(thing.transform.LocalScale().x, 1);

  object.SetActive(false);
  EXPECT_EQ(thing.transform.LocalScale().x, 1);  // the last pose stays
  // Waking starts again from `closed`, so the trigger leads into `open` anew. Had it stayed in
  // `open`, the scale after one frame would still be 1 and the event would not be told a second
  // time.
  object.SetActive(true);
  animator.Set("open");  // within the call that wakes it
  run(1);
  EXPECT_EQ(thing.transform.LocalScale().x, 0);
  run(10);
  EXPECT_EQ(panel.opened, 2);
}

TEST(Skirt, OpensWithTheKneeAtOnceAndFallsBackSlowly) {
  Skirt::Joints joints;
  Skirt::Cut cut;
  for (int i = 0; i < Skirt::panels; ++i) {
    // A ring of radius .09 a little above the hips, with the second ring .37 straight below it.
    joints[0][i] = glm::vec3(0, .06f, 0) + Skirt::Outward(2 * i) * .09f;
    joints[1][i] = joints[0][i] + glm::vec3(0, -.37f, 0);
  }
  for (auto& part : cut.lean)
    for (auto& direction : part) direction.fill(12);
  Skirt skirt(cut, joints);
  const Skirt::Leg straight{{.08f, 0, 0}, {.08f, -.4f, 0}, {.08f, -.8f, 0}},
      other{{-.08f, 0, 0}, {-.08f, -.4f, 0}, {-.08f, -.8f, 0}};
  // The knee goes forward and up, yet the thigh keeps its length: .25 down and .31 forward make
  // about .4, as in the straight leg.
  const Skirt::Leg lifted{{.08f, 0, 0}, {.08f, -.25f, .31f}, {.08f, -.65f, .31f}};
  const glm::vec3 down(0, -1, 0);
  // These calls build on each other. The step of 0 s gives the resting value, one step of 1/30 s
  // must open by more than 20, and the next may fall back by less than 6. Only after the 60
  // further steps, 2 s, is it near rest again.
  const float rest = skirt.Solve({straight, other}, down, 0)[0][0];
  const float open = skirt.Solve({lifted, other}, down, 1 / 30.f)[0][0];
  const float falling = skirt.Solve({straight, other}, down, 1 / 30.f)[0][0];
  EXPECT_GT(open, rest + 20);
  EXPECT_GT(falling, open - 6);
  for (int i = 0; i < 60; ++i) skirt.Solve({straight, other}, down, 1 / 30.f);
  EXPECT_NEAR(skirt.Solve({straight, other}, down, 1 / 30.f)[0][0], rest, 1);
}

TEST(Skirt, KeepsHandsOutOfAPeplumAndLetsThemGoSoftlyAtItsHem) {
  Skirt::Joints joints;
  Skirt::Cut cut;
  for (int i = 0; i < Skirt::panels; ++i) {
    // Both rings coincide, so there is no length between the joints, and reach alone gives the
    // panels their extent.
    joints[0][i] = joints[1][i] = Skirt::Outward(2 * i) * .09f;
    cut.reach[i] = {.09f, .06f};
  }
  for (auto& part : cut.lean)
    for (auto& direction : part) {
      // Only the first entry of each direction holds a number; the NaN in the others must not find
      // its way into the radii below.
      direction.fill(std::numeric_limits<float>::quiet_NaN());
      direction[0] = 64;
    }
  Skirt skirt(cut, joints);
  const Skirt::Leg lifted{{.08f, 0, 0}, {.08f, -.25f, .31f}, {.08f, -.65f, .31f}};
  // RadiusAt answers for the pose solved last, so this comes first.
  skirt.Solve({lifted, lifted}, {0, -1, 0}, 0);
  EXPECT_GT(skirt.RadiusAt({0, 0, .2f}), .17f);
  float last = skirt.RadiusAt({0, .05f, .2f});
  for (float height = .045f; height > -.07f; height -= .005f) {
    const float radius = skirt.RadiusAt({0, height, .2f});
    // The radius must fall by more than .07 on the way from height 0 to the end. At no more than
    // .02 a step that takes at least four steps, so a hand sliding down meets no sudden edge.
    EXPECT_NEAR(radius, last, .02f) << height;
    last = radius;
  }
  EXPECT_LT(last, .1f);  // below it hands hang as they like
}

// A plait of four links below a head, swung by walking off and stopping.
TEST(SpringBone, TrailsSettlesAndStaysOutOfTheNeck) {
  World world;
  SceneObject& head = world.AddObject("head");
  std::vector<SceneObject*> plait = {&head.AddChild("plait")};
  for (int i = 0; i < 3; ++i) plait.push_back(&plait.back()->AddChild("link"));
  // Each link hangs .1 below its parent, so the tip rests .4 below the head. The middle of the
  // neck is at the same height, .08 in front, which leaves .02 between the tip and the collider's
  // radius of .06.
  for (SceneObject* link : plait) link->transform.SetLocalPosition({0, -.1f, 0});
  SceneObject& neck = head.AddChild("neck");
  neck.transform.SetLocalPosition({0, -.4f, .08f});
  auto& collider = neck.Add<SpringCollider>();
  collider.form.radius = .06f;
  auto& spring = head.Add<SpringBone>();
  spring.root = *plait.front();
  spring.settings.gravity = {0, -.003f, 0};
  spring.colliders = {&collider};
  // Comes after the links, the root and the colliders are in place, so the spring begins from the
  // finished pose.
  spring.Restart();

  // Measured in the head's own space, which takes the walk out and lets the tip be compared with
  // the neck's local position.
  const auto tip = [&] { return head.transform.ToLocal(plait.back()->transform.Position()); };
  const glm::vec3 rest = tip();
  float trailed = 0, nearest = 1;
  for (int frame = 0; frame < 150; ++frame) {
    // Walks .03 a frame along z for 30 frames, then stands for the other 120, which is 4 s to
    // settle. The plait trails towards negative z and swings at the neck when the head stops.
    if (frame < 30) head.transform.SetLocalPosition({0, 0, .03f * static_cast<float>(frame)});
    world.RunFrame(1 / 30.f);
    trailed = std::min(trailed, tip().z);
    nearest = std::min(nearest, glm::distance(tip(), neck.transform.LocalPosition()));
    EXPECT_NEAR(glm::distance(plait[3]->transform.Position(), plait[2]->transform.Position()), .1f, 1e-4);
  }
  EXPECT_LT(trailed, -.03f);
  // Allows the tip to sink up to .01 into the collider, whose radius is .06.
  EXPECT_GT(nearest, .05f);
  EXPECT_LT(glm::distance(tip(), rest), .002f);
}

}  // namespace
}  // namespace engine
