#include "engine/draw/Renderer.h"

#include "engine/draw/Stage.h"
#include "engine/frame/World.h"

namespace engine {

void Renderer::OnEnable() {
  if (!AsSolid() && Object().FindAbove<Surface>()) return;
  if (Stage* stage = GetWorld().stage) stage->Add(*this);
}

void Renderer::OnDisable() {
  if (Stage* stage = GetWorld().stage) stage->Remove(*this);
}

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials) {
  materials_ = std::move(materials);
}

Material* Renderer::OwnMaterial(std::size_t index) {
  if (index >= materials_.size() || !materials_[index]) return nullptr;
  std::shared_ptr<Material>& material = materials_[index];
  if (std::ranges::find(own_, material.get()) == own_.end()) {
    material = std::make_shared<Material>(*material);
    own_.push_back(material.get());
  }
  return material.get();
}

std::vector<std::shared_ptr<Material>> Renderer::OwnMaterials() {
  for (std::size_t i = 0; i < materials_.size(); ++i) OwnMaterial(i);
  return materials_;
}

}  // namespace engine
