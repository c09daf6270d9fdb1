#include "framework/util/ObjectPool.h"

#include "engine/device/Log.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"

namespace framework {
namespace {

using Objects = std::vector<Ref<SceneObject>>;

bool Has(const Objects& objects, const SceneObject& one) {
  return std::ranges::any_of(objects, [&](const auto& each) { return each == &one; });
}

void DestroyAll(Objects& objects) {
  for (const auto& each : objects)
    if (each) each->Destroy();
  objects.clear();
}

}  // namespace

SceneObject& ObjectPool::Take(const Content& content) {
  auto& [waiting, allocated] = pools_[content];
  const auto gone = [](const auto& each) { return !each; };
  std::erase_if(waiting, gone);
  std::erase_if(allocated, gone);
  SceneObject& instance = waiting.empty() ? content->Instantiate(&Object()) : *waiting.front();
  if (!waiting.empty()) waiting.erase(waiting.begin());
  allocated.push_back(instance);
  return instance;
}

SceneObject& ObjectPool::Allocate(const Content& content) {
  SceneObject& instance = Take(content);
  instance.SetActive(true);
  return instance;
}

SceneObject& ObjectPool::Allocate(const Content& content, const glm::vec3& position, const glm::quat& rotation) {
  SceneObject& instance = Take(content);
  instance.transform.SetPosition(position);
  instance.transform.SetRotation(rotation);
  instance.SetActive(true);
  return instance;
}

void ObjectPool::Release(SceneObject& instance) {
  for (auto& [content, pool] : pools_) {
    if (Has(pool.waiting, instance)) return;  // released before
    if (std::erase_if(pool.allocated, [&](const auto& each) { return each == &instance; }) == 0) continue;
    instance.SetActive(false);
    instance.SetParent(&Object(), engine::Stay::Local);
    pool.waiting.push_back(instance);
    return;
  }
  instance.Destroy();
}

bool ObjectPool::IsInstanceAllocated(const SceneObject& instance) const {
  return std::ranges::any_of(pools_, [&](const auto& row) { return Has(row.second.allocated, instance); });
}

void ObjectPool::AddToPool(const Content& content, int count) {
  while (count-- > 0) {
    SceneObject& instance = content->Instantiate(&Object());
    instance.SetActive(false);
    pools_[content].waiting.push_back(instance);
  }
}

void ObjectPool::RemoveFromPool(const Content& content) {
  const auto found = pools_.find(content);
  if (found == pools_.end()) return;
  DestroyAll(found->second.waiting);
  std::erase_if(paths_, [&](const auto& known) { return known.second == content; });
  pools_.erase(found);
}

void ObjectPool::RemoveFromPoolAll() {
  for (auto& [content, pool] : pools_) {
    DestroyAll(pool.waiting);
    DestroyAll(pool.allocated);
  }
  pools_.clear();
  paths_.clear();
}

// ---------------------------------------------------------------- by path

ObjectPool::Content ObjectPool::Load(const std::string& path) {
  Content content = Object().GetWorld().assets->Load<engine::Template>(path);
  if (content) paths_[path] = content;
  return content;
}

SceneObject* ObjectPool::Allocate(const std::string& path) {
  const auto known = paths_.find(path);
  const Content content = known == paths_.end() ? Load(path) : known->second;
  return content ? &Allocate(content) : nullptr;
}

void ObjectPool::AddToPool(const std::string& path, int count) {
  if (const Content content = Load(path)) AddToPool(content, count);
}

void ObjectPool::RemoveFromPool(const std::string& path) {
  if (const auto known = paths_.find(path); known != paths_.end()) RemoveFromPool(Content(known->second));
}

void ObjectPool::DebugPrint() const {
  engine::Log("============DebugPrint");
  for (const auto& [content, pool] : pools_)
    engine::Log("========={} {}", content->Model().Name(), pool.waiting.size());
}

}  // namespace framework
