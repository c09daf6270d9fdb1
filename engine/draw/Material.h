// How something is drawn: a shader and values for its parameters. Copying a material gives an independent one; the
// copy keeps the name, since parts of figures are told apart by it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Color.h"
#include "engine/draw/Shader.h"

namespace engine {

// Values of "_SrcBlend" and "_DstBlend".
enum class Blend { Zero = 0, One = 1, SourceAlpha = 5, OneMinusSourceAlpha = 10 };
// Values of "_Cull": which side of a triangle is left out.
enum class Cull { None = 0, Front = 1, Back = 2 };

// Materials from this queue on are blended over what was drawn before.
constexpr int firstBlendedQueue = 3000;

class Material {
 public:
  explicit Material(std::shared_ptr<Shader> shader, std::string name = "");
  explicit Material(std::string_view shader);  // by name; throws Shader::Fault

  Shader& GetShader() const { return *shader_; }
  void SetShader(std::shared_ptr<Shader> shader) { shader_ = std::move(shader); }  // all values stay
  void SetShader(std::string_view name);

  bool Has(std::string_view property) const;
  float GetFloat(std::string_view property) const;
  int GetInt(std::string_view property) const;
  Color GetColor(std::string_view property) const;
  glm::vec4 GetVector(std::string_view property) const;
  std::shared_ptr<Texture> GetTexture(std::string_view property) const;
  void SetFloat(std::string_view property, float value);
  void SetInt(std::string_view property, int value);
  void SetColor(std::string_view property, const Color& value);
  void SetVector(std::string_view property, const glm::vec4& value);
  void SetTexture(std::string_view property, std::shared_ptr<Texture> value);
  void SetTextureScale(std::string_view property, glm::vec2 scale);
  void SetTextureOffset(std::string_view property, glm::vec2 offset);
  glm::vec2 TextureScale(std::string_view property) const;
  glm::vec2 TextureOffset(std::string_view property) const;

  Color MainColor() const { return GetColor("_Color"); }
  void SetMainColor(const Color& color) { SetColor("_Color", color); }
  std::shared_ptr<Texture> MainTexture() const { return GetTexture("_MainTex"); }
  void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

  void EnableKeyword(std::string_view keyword);
  void DisableKeyword(std::string_view keyword);
  bool IsKeywordEnabled(std::string_view keyword) const;
  int Queue() const { return queue_ < 0 ? shader_->Queue() : queue_; }
  void SetQueue(int queue) { queue_ = queue; }  // -1 is the shader's own

  void ReadValues(const Json& from) { engine::ReadValues(values_, from); }

  const ShaderValue* Find(PropertyId id) const;  // its own, else the shader's default
  void Use(const Texture* picture = nullptr) const { shader_->For(keywords_).Use(*this, picture); }

  std::string name;
  std::map<std::string, std::string> tags;  // what others sort materials by, such as "RenderType"

 private:
  std::shared_ptr<Shader> shader_;
  ShaderValues values_;
  std::vector<std::string> keywords_;  // sorted
  int queue_ = -1;
};

}  // namespace engine
