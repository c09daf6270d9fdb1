// Hands a pose on to the objects it speaks of, all within one tree.
#pragma once

#include <string_view>
#include <vector>

#include "engine/animate/Pose.h"
#include "engine/object/Ref.h"

namespace engine {

class SceneObject;

// What components offer so that clips can drive them.
class Fadeable {
 public:
  virtual ~Fadeable() = default;
  virtual void SetAlpha(float alpha) = 0;
};
class Shapeable {
 public:
  virtual ~Shapeable() = default;
  virtual void SetShape(std::string_view name, float weight) = 0;  // 0 to 1; unknown names are passed over
};

class Puppet {
 public:
  void Apply(SceneObject& root, const Pose& pose, float heels);  // 0 for flat shoes, 1 for pumps
  void Forget() { strings_.clear(); }                            // after parts of the tree were exchanged

 private:
  struct String {
    Ref<SceneObject> object;
    bool forHeels = false;
    Ref<Fadeable> fades;
    std::vector<Ref<Shapeable>> shapes;
  };
  static String Tie(SceneObject& root, const Target& target);
  static void Pull(const String& string, const Pose::Slot& slot, float weight);

  std::vector<String> strings_;  // by slot of the pose
};

}  // namespace engine
