// What all drawing shares: the active target, targets to borrow, shaders by name, values that hold for every material.
// The application owns the one there is; it stands as long as the window.
#pragma once

#include <filesystem>
#include <glm/mat4x4.hpp>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Rect.h"
#include "engine/draw/Hue.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"

namespace engine {

class Graphics {
 public:
  Graphics(Window& window, std::filesystem::path shaderFolder);
  ~Graphics();
  Graphics(const Graphics&) = delete;
  static Graphics& Get();
  static bool Exists();

  Window& Screen() const { return window_; }
  bool IsSoftware() const { return isSoftware_; }  // the processor draws, for want of a graphics card

  // Null is the window. Whoever draws into a target for a moment takes a TargetScope.
  void SetTarget(RenderTexture* target);
  RenderTexture* Target() const { return target_; }
  glm::ivec2 TargetSize() const;
  void SetViewport(const Rect& part);  // shares of the target, 0 to 1; a new target starts with all of it
  void Limit(const Rect& part);        // lets nothing change outside, in pixels of the target
  glm::vec2 ViewportSize() const { return viewport_; }  // in pixels
  void Clear(const Color& color);                       // colour and depth of the viewport
  void ClearDepth();
  Image Read(int x, int y, int width, int height);  // from the active target, origin lower left
  Image Read();

  // A target for passing use, with whatever was drawn there last. It returns to the pool when nobody holds it.
  std::shared_ptr<RenderTexture> Borrow(int width, int height, const RenderTexture::Options& options);

  std::shared_ptr<Shader> FindShader(std::string_view name);  // throws Shader::Fault
  const std::shared_ptr<Texture>& White() const { return white_; }
  unsigned TiledSampler() const { return tiledSampler_; }  // repeats, and uses smaller copies from afar
  const std::shared_ptr<Texture>& SoftDot();               // white, fading out to all sides

  // Read by shaders that declare a uniform of that name and whose material has none.
  void SetShared(std::string_view name, ShaderValue value);
  const ShaderValue* FindShared(PropertyId id) const { return FindValue(shared_, id); }

  DyedTextures dyed;

  // Fills the viewport with a picture. It takes the place of the material's main texture: that is how a camera's
  // picture is changed after it was drawn.
  void Fill(const Texture& picture, const Color& tint = {});
  void Fill(const Texture& picture, const Material& material);

 private:
  friend class RenderTexture;
  void BindTarget();

  Window& window_;
  std::filesystem::path shaderFolder_;
  RenderTexture* target_ = nullptr;
  std::shared_ptr<Texture> white_, softDot_;
  std::map<std::string, std::shared_ptr<Shader>, std::less<>> shaders_;
  ShaderValues shared_;
  struct Pool;
  std::shared_ptr<Pool> pool_;
  std::unique_ptr<Material> fill_;
  glm::vec2 viewport_{0};
  unsigned noVertices_ = 0, tiledSampler_ = 0;
  bool isSoftware_ = false;
};

// Draws into a target and restores the one before.
class TargetScope {
 public:
  explicit TargetScope(RenderTexture* target) : before_(Graphics::Get().Target()) { Graphics::Get().SetTarget(target); }
  ~TargetScope() { Graphics::Get().SetTarget(before_); }
  TargetScope(const TargetScope&) = delete;

 private:
  RenderTexture* before_;
};

}  // namespace engine
