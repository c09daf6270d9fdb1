#include "framework/util/ObjectPool.h"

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

SceneObject& ObjectPool::Allocate(const Content& content) {
  auto& [waiting, allocated] = pools_[content];
  const auto gone = [](const auto& each) { return !each; };
  std::erase_if(waiting, gone);
  std::erase_if(allocated, gone);
  SceneObject& instance = waiting.empty() ? content->Instantiate(&Object()) : *waiting.front();
  if (!waiting.empty()) waiting.erase(waiting.begin());
  allocated.push_back(instance);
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
  pools_.erase(found);
}

void ObjectPool::RemoveFromPoolAll() {
  for (auto& [content, pool] : pools_) {
    DestroyAll(pool.waiting);
    DestroyAll(pool.allocated);
  }
  pools_.clear();
}

}  // namespace framework
