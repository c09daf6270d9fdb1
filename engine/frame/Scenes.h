// Scenes are templates of their own, scenes/<name>.json. A load never takes effect inside its call, but at the start of
// the next frame: what is there goes (unless it outlives its scene), the new objects come, and everybody is told.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/Event.h"

namespace engine {

class SceneObject;
class Template;
class World;

enum class SceneMode { Single, Additive };

// A load under way; a routine can await it.
class SceneLoad {
 public:
  bool IsSettled() const { return state_->done; }
  void Result() const {}
  float Progress() const { return state_->progress; }  // 0.9 while it waits to be let in
  void Hold() { state_->held = true; }
  void LetIn() { state_->held = false; }

 private:
  friend class Scenes;
  struct State {
    std::string name;
    SceneMode mode = SceneMode::Single;
    bool leaves = false;  // an unload
    bool gradual = false, held = false, done = false;
    float progress = 0;
    std::shared_ptr<Template> content;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

class Scenes {
 public:
  explicit Scenes(World& world) : world_(world) {}

  SceneLoad Load(std::string name, SceneMode mode = SceneMode::Single);
  // Reads in one frame and lets the scene in during a later one.
  SceneLoad LoadGradually(std::string name, SceneMode mode = SceneMode::Single);
  SceneLoad Unload(std::string name);  // also the only one

  const std::string& Current() const { return current_; }  // the last that was loaded
  SceneObject* Root(const std::string& name) const;
  Event<const std::string&> Loaded;  // after its objects were created, before they start
  Event<const std::string&> Failed;  // it is missing or broken, and does not come

  void Work();  // at the start of a frame
  int CurrentId() const { return currentId_; }

 private:
  struct Scene {
    int id;
    std::string name;
  };
  SceneLoad Ask(std::string name, SceneMode mode);
  bool Advance(SceneLoad::State& load);  // true when it is over
  void Fail(const SceneLoad::State& load);
  void Leave(int id);

  World& world_;
  std::vector<std::shared_ptr<SceneLoad::State>> loads_;
  std::vector<Scene> scenes_;
  std::string current_;
  int lastId_ = 0, currentId_ = 0;
};

}  // namespace engine
