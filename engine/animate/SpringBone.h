// Lets a chain of bones swing: long hair, ribbons, earrings. The bones below the root follow it with their own weight,
// come back to the shape in which they were made, and stay outside the colliders.
#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/ComponentTypes.h"

namespace engine {

enum class SpringClock { Game, Real = 2 };
enum class Axis { X, Y, Z };
enum class FrozenAxis { None, X, Y, Z };
enum class ColliderSide { Outside, Inside };
ENUM_NAMES(SpringClock, Game, Real)
ENUM_NAMES(Axis, X, Y, Z)
ENUM_NAMES(FrozenAxis, None, X, Y, Z)
ENUM_NAMES(ColliderSide, Outside, Inside)

// A ball, or a capsule if it is higher than wide.
class SpringCollider : public Component {
 public:
  struct Form {
    Axis direction = Axis::Y;
    ColliderSide bound = ColliderSide::Outside;  // on which side the bones stay
    glm::vec3 center{0};
    float radius = .5f, height = 0;
    FIELDS(Form, direction, bound, center, radius, height)
  };
  Form form;
  FIELDS(SpringCollider, form)

  void Push(glm::vec3& point, float radius) const;
};

class SpringBone : public Component {
 public:
  // A value that changes from the root to the tip: evenly spread factors, none for the same everywhere.
  struct Spread {
    float value = 0;
    std::vector<float> along;
    float At(float share) const;
    FIELDS(Spread, value, along)
  };
  struct Settings {
    float rate = 60;  // steps a second
    SpringClock clock = SpringClock::Game;
    Spread damping{.1f, {}}, elasticity{.1f, {}}, stiffness{.1f, {}}, inertia;  // 0 to 1
    Spread radius;                                                              // metres
    float endLength = 0;                                                        // one more link past the last bone
    glm::vec3 endOffset{0}, gravity{0}, force{0};                               // metres a step
    FrozenAxis freeze = FrozenAxis::None;
    bool distantDisable = false;
    float distance = 20;  // from the reference
    FIELDS(Settings, rate, clock, damping, elasticity, stiffness, inertia, radius, endLength, endOffset, gravity, force,
           freeze, distantDisable, distance)
  };

  Ref<SceneObject> root, reference;
  Settings settings;
  std::vector<Ref<SpringCollider>> colliders;
  FIELDS(SpringBone, root, reference, settings, colliders)

  void Restart();  // after the root, its bones or the settings were changed

 protected:
  void OnEnable() override { Restart(); }
  void OnLateUpdate(float seconds) override;
  void OnDisable() override { Rest(); }

 private:
  struct Link {
    Ref<SceneObject> bone;  // null for the end past the last one
    int parent = -1;
    bool turns = false;  // a bone with one child can point at it
    glm::vec3 restPosition{0};
    glm::quat restRotation{1, 0, 0, 0};
    float share = 0;  // of the way from root to tip
    glm::vec3 at{0}, before{0};
    glm::quat frame{1, 0, 0, 0};  // how the bone stands before it points at its child
  };
  void Gather(SceneObject& bone, int parent, float length);
  int Add(SceneObject* bone, int parent, const glm::vec3& position, float length);
  void Rest();
  bool IsFar() const;
  void Swing(Link& link, const glm::vec3& moved, const glm::vec3& pull) const;
  void Hold(Link& link, const Link& parent, const glm::vec3& shape) const;
  void Pass(int step, const glm::vec3& moved);

  std::vector<Link> links_;
  glm::vec3 rootAt_{0}, restGravity_{0};
  glm::quat rootTurned_{0, 0, 0, 0};  // as this left it: if it stands so still, nobody else turns it
  float due_ = 0, length_ = 0;
};

}  // namespace engine
