#include "engine/draw/Renderer.h"

#include "engine/draw/Stage.h"
#include "engine/frame/World.h"

namespace engine {

Bounds Bounds::Around(std::span<const glm::vec3> points) {
  if (points.empty()) return {};
  Bounds bounds{points[0], points[0]};
  for (const glm::vec3& point : points) bounds = bounds.With({point, point});
  return bounds;
}

Bounds Bounds::Moved(const glm::mat4& matrix) const {
  const glm::vec3 center = matrix * glm::vec4(Center(), 1), half = Size() / 2.f;
  const glm::vec3 reach = glm::abs(glm::vec3(matrix[0])) * half.x + glm::abs(glm::vec3(matrix[1])) * half.y +
                          glm::abs(glm::vec3(matrix[2])) * half.z;
  return {center - reach, center + reach};
}

void Renderer::OnEnable() {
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
