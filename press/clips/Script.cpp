/*
 * Reads the clip texts into a Script. A line that isn't indented opens a block and the indented
 * ones below add to it; kind_ and name_ carry the open block from line to line. Hands, spots,
 * poses, gaits and layers are built at once, so what they refer to must stand earlier. The lines
 * of clips are only stored, and Finish reads them when everything else is known, then fills in the
 * keys that clips borrow from each other. A wrong word ends the reading through Words::Fail.
 */
#include "press/clips/Script.h"

#include <algorithm>
#include <set>

#include "press/Press.h"
#include "press/clips/Gait.h"
#include "press/clips/Words.h"

namespace press {

namespace {

struct Part {
  std::string_view name, plural;  // a plural means both sides
  std::vector<std::string_view> channels;
};

// A part with a plural exists only with its side, as "knee.l"; the others stand alone, as "hips".
// The "at" and "free" of a hand aren't listed, because PoseLine handles them itself.
const Part parts[] = {
    {"hips", "", {"x", "y", "z", "turn", "side", "bend"}},
    {"chest", "", {"turn", "side", "bend"}},
    {"head", "", {"turn", "side", "bend"}},
    {"eyes", "", {"turn", "up"}},
    {"foot", "feet", {"out", "fwd", "up", "heel", "turn"}},
    {"knee", "knees", {"out"}},
    {"shoulder", "shoulders", {"up", "fwd"}},
    {"arm", "arms", {"out", "fwd", "twist", "elbow", "turn", "swivel"}},
    {"hand", "hands", {"bend", "side", "thumb", "index", "middle", "ring", "little", "spread", "across"}},
};

// Each of these is also a channel of "hand" above, so PoseLine can write a named hand straight
// into a pose.
constexpr std::string_view fingers[] = {"thumb", "index", "middle", "ring", "little", "spread", "across"};
// These change sign in a mirrored pose, since they count towards her left. Side channels count
// away from the body, so for them changing "l" and "r" is enough.
constexpr std::string_view turnOver[] = {"hips.x",     "hips.turn", "hips.side", "chest.turn",
                                         "chest.side", "head.turn", "head.side", "eyes.turn"};

template <class List, class T>
bool Contains(const List& list, const T& value) {
  return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// The same pose with left and right exchanged.
Channels Mirror(const Channels& pose) {
  Channels mirrored;
  for (const auto& [name, value] : pose) {
    std::string other = name;
    // The side is the letter after the first dot: "arm.l.elbow" 30 becomes "arm.r.elbow" 30, while
    // "hips.turn" 10 keeps its name and becomes -10. In a name without a dot, npos + 1 wraps to 0
    // and the test looks at its start, which does no harm to the search.
    if (const auto side = name.find('.') + 1; name.compare(side, 2, "l.") == 0 || name.compare(side, 2, "r.") == 0)
      other[side] = name[side] == 'l' ? 'r' : 'l';
    mirrored[other] = Contains(turnOver, name) ? -value : value;
  }
  return mirrored;
}

void Forget(Channels& pose, const std::string& prefix) {
  std::erase_if(pose, [&](const auto& channel) { return channel.first.starts_with(prefix); });
}

// Only the names count here, not their values: a spot with weight 0 places the hand too.
bool Places(const Channels& pose, const std::string& hand) {
  return pose.contains(hand + ".free") || std::any_of(pose.begin(), pose.end(), [&](const auto& channel) {
           return channel.first.starts_with(hand + ".at.");
         });
}

// The later pose wins, and a hand is in one place at a time.
void LayOver(Channels& pose, const Channels& later) {
  // Old spots go only when the later pose places that hand. Otherwise a hand at one spot in the
  // first pose and at another in the second would be drawn to both with weight 1.
  for (const std::string hand : {"hand.l", "hand.r"})
    if (Places(later, hand)) Forget(pose, hand + ".at.");
  for (const auto& [name, value] : later) pose[name] = value;
}

// Holds what all files have defined so far. Read runs once for each file, then Finish once,
// because it uses up the stored lines.
class ScriptReader {
 public:
  void Read(const std::filesystem::path& file) {
    // A block ends with its file, so an indented line at the top of the next one fails instead of
    // adding to the last block.
    kind_.clear();
    ForEachLine(file, [this](Words& words) { words.Indented() ? Body(words) : Head(words); });
  }

  Script Finish() {
    for (auto& [name, lines] : clipLines_)
      for (Words& words : lines) ClipLine(script_.clips[name], words);
    // This waits until every clip has read its own lines, so a clip can borrow from one that
    // stands later or in another file.
    for (auto& [clip, source] : borrowed_) Borrow(*clip, source.words, source.mirrored);
    // Without a pose called "base" this makes an empty one.
    script_.base = poses_["base"];
    return script_;
  }

 private:
  struct Source {
    Words words;
    bool mirrored;
  };

  void Head(Words& words) {
    kind_ = words.Take("a block");
    name_ = words.Take("the name of the " + kind_);
    // The kind is part of the key, so a pose and a clip may share a name, but two poses may not,
    // even in different files.
    if (!names_.insert(kind_ + ' ' + name_).second) words.Fail(kind_ + " '" + name_ + "' exists already");
    if (kind_ == "hand") {
      // Fingers that the line doesn't name are 0, so using this hand in a pose sets all of them
      // and leaves none from before.
      for (std::string_view finger : fingers) hands_[name_][std::string(finger)] = 0;
      Fingers(hands_[name_], words);
    } else if (kind_ == "spot") {
      ReadSpot(words);
    } else if (kind_ == "pose") {
      Channels& pose = poses_[name_];
      // What follows "=" is only the start; the indented lines then change single channels of it.
      if (words.TakeIf("=")) pose = Pose(words);
    } else if (kind_ == "gait") {
      GaitLine(gaits_[name_], words);
    } else if (kind_ == "layer") {
      // Looking it up creates it, so that a layer without lines is known as well.
      layers_[name_];
    } else if (kind_ == "clip") {
      ClipScript& clip = script_.clips[name_];
      clip.length = words.TakeNumber("the seconds that the clip lasts");
      // Movement::At divides by the length to place the layers.
      if (clip.length <= 0) words.Fail("a clip lasts longer than 0 s");
      clip.loops = words.TakeIf("loop");
      clipLines_[name_];
    } else {
      words.Fail("expected hand, spot, pose, layer, gait or clip, found '" + kind_ + "'");
    }
    words.End();
  }

  // A clip's line returns before End, which would fail on words that nobody has taken yet. Hands
  // and spots have no further lines, so an indented line below one of them fails like a line
  // without a block.
  void Body(Words& words) {
    if (kind_ == "pose")
      PoseLine(poses_[name_], words);
    else if (kind_ == "gait")
      GaitLine(gaits_[name_], words);
    else if (kind_ == "layer")
      LayerLine(layers_[name_], words);
    else if (kind_ == "clip")
      return clipLines_[name_].push_back(words);  // read when all poses are known
    else
      words.Fail("expected a block to begin; this line is indented and belongs to none");
    words.End();
  }

  void ReadSpot(Words& words) {
    Spot& spot = script_.spots[name_];
    spot.bone = words.Take("a bone");
    for (int i = 0; i < 3; ++i) spot.at[i] = words.TakeNumber("three coordinates");
  }

  static void Fingers(std::map<std::string, double>& hand, Words& words) {
    while (!words.Done()) {
      const std::string finger = words.Take("a finger");
      if (!Contains(fingers, finger)) words.Fail("no finger is called '" + finger + "'");
      hand[finger] = words.TakeNumber("degrees for " + finger);
    }
  }

  static void GaitLine(Gait& gait, Words& words) {
    // Each name leads to a field of this gait. The values may be spread over several lines; one
    // given twice keeps the later number, one never given stays 0.
    const std::pair<std::string_view, double*> values[] = {
        {"speed", &gait.speed}, {"cycle", &gait.cycle},  {"stance", &gait.stance}, {"front", &gait.front},
        {"track", &gait.track}, {"round", &gait.round},  {"lift", &gait.lift},     {"strike", &gait.strike},
        {"push", &gait.push},   {"toeout", &gait.toeout}};
    while (!words.Done()) {
      const std::string name = words.Take("a value of the gait");
      const auto found = std::find_if(std::begin(values), std::end(values), [&](auto& v) { return v.first == name; });
      if (found == std::end(values)) words.Fail("a gait has no value called '" + name + "'");
      *found->second = words.TakeNumber("a number for " + name);
    }
  }

  // "arms" stands for "arm.l" and "arm.r".
  static std::vector<std::string> Sides(const std::string& name) {
    // Any other name comes back as it is, even an unknown one; the callers find that out through
    // FindPart.
    for (const Part& part : parts)
      if (!part.plural.empty() && part.plural == name)
        return {std::string(part.name) + ".l", std::string(part.name) + ".r"};
    return {name};
  }

  // Takes one side's name, so "arm.l" is found but "arm" is not. Both names from Sides belong to
  // the same part, so callers look up just the first.
  static const Part* FindPart(const std::string& side) {
    for (const Part& part : parts) {
      if (part.plural.empty() ? side == part.name
                              : side == std::string(part.name) + ".l" || side == std::string(part.name) + ".r")
        return &part;
    }
    return nullptr;
  }

  void CheckSpot(const std::string& spot, const Words& words) const {
    if (!script_.spots.contains(spot)) words.Fail("no spot is called '" + spot + "'");
  }

  // "hands at hip relaxed bend 25": spots, a named shape, then channels with their values.
  void PoseLine(Channels& pose, Words& words) const {
    const std::string name = words.Take("a part of the body");
    const std::vector<std::string> sides = Sides(name);
    const Part* part = FindPart(sides.front());
    if (!part) words.Fail("no part of the body is called '" + name + "'");
    std::vector<std::string> spots;
    while (!words.Done()) {
      const std::string word = words.Take("a channel");
      const auto set = [&](const std::string& channel, double value) {
        for (const std::string& side : sides) pose[side + '.' + channel] = value;
      };
      // Named hands are looked up first, so one that is called like a channel hides it. Order
      // counts within the line: in "hands relaxed index 10" the 10 replaces the index value of the
      // named hand, the other way round it would be lost.
      const auto hand = part->name == "hand" ? hands_.find(word) : hands_.end();
      if (hand != hands_.end()) {
        for (const auto& [finger, curl] : hand->second) set(finger, curl);
      } else if (part->name == "hand" && word == "at") {
        spots.push_back(words.Take("a spot"));
        CheckSpot(spots.back(), words);
      } else if (part->name == "hand" && word == "free") {
        // Spots that came with the pose after "=" are dropped here.
        for (const std::string& side : sides) Forget(pose, side + ".at.");
        set("free", 1);
      } else if (Contains(part->channels, word)) {
        set(word, words.TakeNumber("a number for " + word));
      } else {
        words.Fail("'" + name + "' has no channel called '" + word + "'");
      }
    }
    // Without "at" the hands keep the spots they had. Otherwise the new ones replace them all and
    // share a weight of 1, which is why they're gathered first: two spots get .5 each.
    if (spots.empty()) return;
    for (const std::string& side : sides) {
      Forget(pose, side + ".at.");
      for (const std::string& spot : spots) pose[side + ".at." + spot] = 1.0 / static_cast<double>(spots.size());
    }
  }

  void LayerLine(std::vector<Swing>& layer, Words& words) const {
    const std::string name = words.Take("a channel");
    const double size = words.TakeNumber("how far it swings"), times = words.TakeNumber("how often it swings"),
                 peak = words.TakeNumber("the phase of its peak");
    // A name with a single side splits at the second dot, "arm.l.elbow" into "arm.l" and "elbow".
    // "arms.elbow" and "hips.turn" split at the first, since neither "arms.l" nor "hips.l" is a
    // part. "arm.elbow" has no second dot, stays whole and fails below.
    auto dot = name.find('.');
    const std::string first = name.substr(0, dot);
    if (const Part* part = FindPart(first + ".l"); part && dot != std::string::npos) dot = name.find('.', dot + 1);
    const std::string place = name.substr(0, dot), channel = dot == std::string::npos ? "" : name.substr(dot + 1);
    const std::vector<std::string> sides = Sides(place);
    const Part* part = FindPart(sides.front());
    // The weight of a spot can swing too, as in "hand.l.at.hip", though the table of parts doesn't
    // list it.
    if (part && part->name == "hand" && channel.starts_with("at."))
      CheckSpot(channel.substr(3), words);
    else if (!part || !Contains(part->channels, channel))
      words.Fail("no channel is called '" + name + "'");
    for (const std::string& side : sides) layer.push_back({side + '.' + channel, size, times, peak});
  }

  // Fail throws, so the end of the map is never read. The result refers into the map itself.
  template <class Map>
  static const auto& Known(const Map& map, const std::string& name, const char* kind, const Words& words) {
    const auto found = map.find(name);
    if (found == map.end()) words.Fail(std::string("no ") + kind + " is called '" + name + "'");
    return found->second;
  }

  // "a + mirror b + gait runway 0.3"
  Channels Pose(Words& words) const {
    Channels pose;
    do {
      // A gait gets the pose as built so far, so its place in the sum matters.
      if (words.TakeIf("gait")) {
        const Gait& gait = Known(gaits_, words.Take("a gait"), "gait", words);
        StepInGait(gait, words.TakeNumber("a phase"), pose);
      } else {
        const bool mirrored = words.TakeIf("mirror");
        const Channels& part = Known(poses_, words.Take("a pose"), "pose", words);
        LayOver(pose, mirrored ? Mirror(part) : part);
      }
    } while (words.TakeIf("+"));
    return pose;
  }

  void ClipLine(ClipScript& clip, Words& words) {
    if (words.TakeIf("add")) {
      // The layer's swings are copied, then its two optional numbers follow in order: cycles, then
      // amount. "add sway 2 .5" swings through it twice in the clip at half the size.
      ClipScript::Layer layer{Known(layers_, words.Take("a layer"), "layer", words)};
      if (!words.Done()) layer.cycles = words.TakeNumber("how often it swings in the clip");
      if (!words.Done()) layer.amount = words.TakeNumber("how much of it");
      clip.layers.push_back(std::move(layer));
    } else if (words.TakeIf("gait")) {
      clip.walk = ClipScript::Walk{Known(gaits_, words.Take("a gait"), "gait", words)};
      if (!words.Done()) clip.walk->phase = words.TakeNumber("the phase at the start");
    } else if (words.TakeIf("travel")) {
      // Braces take their values from left to right, so the distance is read before the seconds; a
      // call with round brackets would not promise that.
      clip.travel = ClipScript::Travel{words.TakeNumber("centimetres"), words.TakeNumber("seconds")};
      // Movement::Gone divides by the seconds.
      if (clip.travel->seconds <= 0) words.Fail("she travels for longer than 0 s");
    } else if (words.TakeIf("face")) {
      ReadShape(clip, words);
    } else if (words.TakeIf("blink")) {
      Blink(clip, words);
    } else if (words.TakeIf("keys")) {
      // Here "mirror" stands at the end of the line, while in a pose it stands before the name.
      const bool mirrored = words.DropLast("mirror");
      // The pointer stays good because a map doesn't move its elements. Borrow takes the rest of
      // the words and ends the line itself.
      borrowed_.emplace_back(&clip, Source{words, mirrored});
      return;
    } else {
      ReadKey(clip, words);
    }
    words.End();
  }

  void ReadKey(ClipScript& clip, Words& words) const {
    ClipScript::Key key;
    // The line began with none of the other words, so the message names them along with the time.
    key.time = words.TakeNumber("add, gait, travel, face, blink, keys or the time of a key");
    // Keys must rise strictly, because a step divides by the time between two of them.
    if (clip.keys.empty() ? key.time != 0 : key.time <= clip.keys.back().time)
      words.Fail("the first key stands at 0, and each later than the one before");
    if (key.time > clip.length) words.Fail("the clip is over at " + std::to_string(clip.length) + " s");
    // The arrival must come off the end before Pose reads on, or it would be left over and fail at
    // the end of the line. Without one the key stays Smooth.
    for (const char* arrival : {"in", "out", "snap"})
      if (words.DropLast(arrival)) key.arrival = *engine::ArrivalByName(arrival);
    key.pose = Pose(words);
    clip.keys.push_back(std::move(key));
  }

  static void ReadShape(ClipScript& clip, Words& words) {
    ClipScript::Shape shape{words.Take("a shape of the face"), {}};
    if (!Contains(faceShapes, shape.name)) words.Fail("no shape of the face is called '" + shape.name + "'");
    while (!words.Done()) {
      const auto [time, value] = words.TakePair("'time:weight'");
      if (!shape.keys.empty() && time <= shape.keys.back().time) words.Fail("each key is later than the one before");
      shape.keys.push_back({time, value, engine::Arrival::Linear});
    }
    if (shape.keys.empty()) words.Fail("expected 'time:weight'");
    clip.shapes.push_back(std::move(shape));
  }

  // Each time becomes a shape of its own, so blinks may stand in any order. A blink at 2 starts to
  // close at 1.93, is shut from 2 to 2.04 and open again at 2.16.
  static void Blink(ClipScript& clip, Words& words) {
    do {
      const double time = words.TakeNumber("the time of a blink");
      if (time < .1) words.Fail("a blink needs .1 s before its time");
      ClipScript::Shape shape{"blink", {}};
      for (const auto& [delay, value] : {std::pair(-.07, 0.0), {0, 1.0}, {.04, 1.0}, {.16, 0.0}})
        shape.keys.push_back({time + delay, value, engine::Arrival::Linear});
      clip.shapes.push_back(std::move(shape));
    } while (!words.Done());
  }

  // The keys of another clip, perhaps mirrored.
  void Borrow(ClipScript& clip, Words words, bool mirrored) {
    // Only the keys are taken, in place of any that the clip read itself; its length, loop, layers
    // and gait remain its own. The last key must still fit, so keys up to 1.5 s don't go into a
    // clip of 1 s.
    const ClipScript& source = Known(script_.clips, words.Take("a clip"), "clip", words);
    words.End();
    if (source.keys.empty()) words.Fail("that clip has no keys of its own");
    if (source.keys.back().time > clip.length) words.Fail("that clip is longer");
    clip.keys = source.keys;
    if (!mirrored) return;
    for (ClipScript::Key& key : clip.keys) key.pose = Mirror(key.pose);
  }

  Script script_;
  std::string kind_, name_;  // the block that is being read
  std::set<std::string> names_;
  std::map<std::string, std::map<std::string, double>> hands_;
  std::map<std::string, Channels> poses_;
  std::map<std::string, std::vector<Swing>> layers_;
  std::map<std::string, Gait> gaits_;
  std::map<std::string, std::vector<Words>> clipLines_;
  std::vector<std::pair<ClipScript*, Source>> borrowed_;
};

}  // namespace

// One reader takes all files, so what an earlier file defines is known in the later ones.
Script ReadScript(const std::filesystem::path& folder) {
  ScriptReader reader;
  for (const auto& file : FilesBelow(folder))
    if (file.extension() == ".txt" && file.filename() != "skeleton.txt") reader.Read(file);
  return reader.Finish();
}

}  // namespace press
