// Copies of templates that are used again instead of being made anew: popups, cells of lists. Those that wait hang
// below the pool, switched off; it sits on the kernel's object and so outlives every scene.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "framework/kernel/Fwd.h"

namespace engine {
class Template;
}

namespace framework {

class ObjectPool : public Component {
 public:
  using Content = std::shared_ptr<engine::Template>;

  SceneObject& Allocate(const Content& content);  // the one that has waited longest, switched on
  SceneObject& Allocate(const Content& content, const glm::vec3& position, const glm::quat& rotation);  // in the world
  void Release(SceneObject& instance);  // what the pool did not hand out is destroyed
  bool IsInstanceAllocated(const SceneObject& instance) const;
  bool IsInPool(const Content& content) const { return pools_.contains(content); }

  void AddToPool(const Content& content, int count);  // new ones, beside those that wait already
  void RemoveFromPool(const Content& content);        // whoever has a copy keeps it
  void RemoveFromPoolAll();                           // with all copies that were handed out

  // The same by the path of the template. Where there is none nothing happens, after a warning.
  SceneObject* Allocate(const std::string& path);
  bool IsInPool(const std::string& path) const { return paths_.contains(path) && IsInPool(paths_.at(path)); }
  void AddToPool(const std::string& path, int count);
  void RemoveFromPool(const std::string& path);

  void DebugPrint() const;  // into the log: how many copies wait

 private:
  struct Pool {
    std::vector<Ref<SceneObject>> waiting, allocated;  // the oldest first
  };
  SceneObject& Take(const Content& content);
  Content Load(const std::string& path);

  std::map<Content, Pool> pools_;
  std::map<std::string, Content> paths_;
};

}  // namespace framework
