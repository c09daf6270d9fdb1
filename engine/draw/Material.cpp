#include "engine/draw/Material.h"

#include "engine/draw/Graphics.h"

namespace engine {
namespace {

template <class T>
T ValueOf(const Material& material, PropertyId id, T fallback) {
  const ShaderValue* value = material.Find(id);
  const T* found = value ? std::get_if<T>(value) : nullptr;
  return found ? *found : fallback;
}

PropertyId PlaceOf(std::string_view texture) {
  return PropertyNamed(std::string(texture) + "_ST");
}

}  // namespace

Material::Material(std::shared_ptr<Shader> shader, std::string name)
    : name(std::move(name)), shader_(std::move(shader)) {}

Material::Material(std::string_view shader) : Material(Graphics::Get().FindShader(shader)) {}

void Material::SetShader(std::string_view name) {
  SetShader(Graphics::Get().FindShader(name));
}

const ShaderValue* Material::Find(PropertyId id) const {
  const ShaderValue* own = FindValue(values_, id);
  return own ? own : FindValue(shader_->Defaults(), id);
}

bool Material::Has(std::string_view property) const {
  return Find(PropertyNamed(property)) != nullptr;
}
float Material::GetFloat(std::string_view property) const {
  return ValueOf(*this, PropertyNamed(property), 0.f);
}
int Material::GetInt(std::string_view property) const {
  return static_cast<int>(GetFloat(property));
}
glm::vec4 Material::GetVector(std::string_view property) const {
  return ValueOf(*this, PropertyNamed(property), glm::vec4(0));
}
Color Material::GetColor(std::string_view property) const {
  const glm::vec4 value = ValueOf(*this, PropertyNamed(property), glm::vec4(1));
  return {value.r, value.g, value.b, value.a};
}
std::shared_ptr<Texture> Material::GetTexture(std::string_view property) const {
  return ValueOf<std::shared_ptr<Texture>>(*this, PropertyNamed(property), nullptr);
}

void Material::SetFloat(std::string_view property, float value) {
  SetValue(values_, PropertyNamed(property), value);
}
void Material::SetInt(std::string_view property, int value) {
  SetFloat(property, static_cast<float>(value));
}
void Material::SetVector(std::string_view property, const glm::vec4& value) {
  SetValue(values_, PropertyNamed(property), value);
}
void Material::SetColor(std::string_view property, const Color& value) {
  SetVector(property, {value.r, value.g, value.b, value.a});
}
void Material::SetTexture(std::string_view property, std::shared_ptr<Texture> value) {
  const PropertyId id = PropertyNamed(property);
  if (value) return SetValue(values_, id, std::move(value));
  std::erase_if(values_, [id](const auto& own) { return own.first == id; });  // the shader has a plain one
}

glm::vec2 Material::TextureScale(std::string_view property) const {
  return glm::vec2(ValueOf(*this, PlaceOf(property), glm::vec4(1, 1, 0, 0)));
}
glm::vec2 Material::TextureOffset(std::string_view property) const {
  const glm::vec4 place = ValueOf(*this, PlaceOf(property), glm::vec4(1, 1, 0, 0));
  return {place.z, place.w};
}
void Material::SetTextureScale(std::string_view property, glm::vec2 scale) {
  SetValue(values_, PlaceOf(property), glm::vec4(scale, TextureOffset(property)));
}
void Material::SetTextureOffset(std::string_view property, glm::vec2 offset) {
  SetValue(values_, PlaceOf(property), glm::vec4(TextureScale(property), offset));
}

void Material::EnableKeyword(std::string_view keyword) {
  const auto at = std::lower_bound(keywords_.begin(), keywords_.end(), keyword);
  if (at == keywords_.end() || *at != keyword) keywords_.emplace(at, keyword);
}
void Material::DisableKeyword(std::string_view keyword) {
  std::erase(keywords_, keyword);
}
bool Material::IsKeywordEnabled(std::string_view keyword) const {
  return std::binary_search(keywords_.begin(), keywords_.end(), keyword);
}

}  // namespace engine
