#include "engine/draw/Graphics.h"

#include <GLES3/gl3.h>
#include <fmt/core.h>

#include "engine/data/Json.h"
#include "engine/device/Files.h"

namespace engine {
namespace {

Graphics* current = nullptr;

constexpr std::size_t mostIdleTargets = 8;

}  // namespace

struct Graphics::Pool {
  std::vector<std::unique_ptr<RenderTexture>> idle;
  bool open = true;
};

Graphics::Graphics(Window& window, std::filesystem::path shaderFolder)
    : window_(window), shaderFolder_(std::move(shaderFolder)), pool_(std::make_shared<Pool>()) {
  assert(!current && "there is one at a time");
  current = this;
  white_ = std::make_shared<Texture>(Image(1, 1, {255, 255, 255, 255}));
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  isSoftware_ = renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos;
  glGenVertexArrays(1, &noVertices_);
  glGenSamplers(1, &tiledSampler_);
  glSamplerParameteri(tiledSampler_, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  glSamplerParameteri(tiledSampler_, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glFrontFace(GL_CW);
  BindTarget();
}

Graphics::~Graphics() {
  glDeleteVertexArrays(1, &noVertices_);
  glDeleteSamplers(1, &tiledSampler_);
  pool_->open = false;
  pool_->idle.clear();
  current = nullptr;
}

Graphics& Graphics::Get() {
  assert(current && "nothing can be drawn without a Graphics");
  return *current;
}

bool Graphics::Exists() {
  return current != nullptr;
}

void Graphics::SetTarget(RenderTexture* target) {
  if (target == target_) return;
  if (target_) target_->Finish();
  target_ = target;
  if (target_) target_->BeginDrawing();
  BindTarget();
}

void Graphics::BindTarget() {
  glBindFramebuffer(GL_FRAMEBUFFER, !target_ ? 0 : target_->sampledFrame_ ? target_->sampledFrame_ : target_->frame_);
  const glm::ivec2 size = TargetSize();
  glViewport(0, 0, size.x, size.y);
  viewport_ = size;
  glDisable(GL_SCISSOR_TEST);
}

glm::ivec2 Graphics::TargetSize() const {
  return target_ ? glm::ivec2(target_->Width(), target_->Height()) : glm::ivec2(window_.Width(), window_.Height());
}

void Graphics::SetViewport(const Rect& part) {
  const glm::vec2 size(TargetSize());
  const glm::ivec2 low(glm::round(part.Low() * size)), high(glm::round(part.High() * size));
  glViewport(low.x, low.y, high.x - low.x, high.y - low.y);
  viewport_ = high - low;
  glScissor(low.x, low.y, high.x - low.x, high.y - low.y);
  glEnable(GL_SCISSOR_TEST);
}

void Graphics::Limit(const Rect& part) {
  const glm::ivec2 low(glm::floor(part.Low())), high(glm::ceil(part.High()));
  glScissor(low.x, low.y, std::max(high.x - low.x, 0), std::max(high.y - low.y, 0));
  glEnable(GL_SCISSOR_TEST);
}

void Graphics::Clear(const Color& color) {
  glClearColor(color.r, color.g, color.b, color.a);
  glDepthMask(GL_TRUE);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Graphics::ClearDepth() {
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
}

Image Graphics::Read(int x, int y, int width, int height) {
  if (target_ && target_->sampledFrame_) {
    target_->Finish();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target_->frame_);
  }
  Image image(width, height);
  glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels().data());
  if (!target_ || target_->IsOpaque())
    for (Pixel& pixel : image.Pixels()) pixel.a = 255;
  BindTarget();
  return image;
}

Image Graphics::Read() {
  const glm::ivec2 size = TargetSize();
  return Read(0, 0, size.x, size.y);
}

std::shared_ptr<RenderTexture> Graphics::Borrow(int width, int height, const RenderTexture::Options& options) {
  std::unique_ptr<RenderTexture> target;
  for (auto& idle : pool_->idle)
    if (idle->Width() == width && idle->Height() == height && idle->Settings() == options) {
      target = std::move(idle);
      std::erase(pool_->idle, nullptr);
      break;
    }
  if (!target) target = std::make_unique<RenderTexture>(width, height, options);
  const auto giveBack = [pool = pool_](RenderTexture* used) {
    std::unique_ptr<RenderTexture> owned(used);
    if (current && current->Target() == used) current->SetTarget(nullptr);
    if (!pool->open) return;
    pool->idle.push_back(std::move(owned));
    if (pool->idle.size() > mostIdleTargets) pool->idle.erase(pool->idle.begin());
  };
  return {target.release(), giveBack};
}

std::shared_ptr<Shader> Graphics::FindShader(std::string_view name) {
  if (shaders_.empty()) {
    const std::filesystem::path file = shaderFolder_ / "shaders.json";
    const auto text = ReadFile(file);
    if (!text) throw Shader::Fault(file.string() + ": cannot be read");
    try {
      const Json all = Json::Parse(*text);
      for (const auto& [key, description] : all.Members())
        shaders_.emplace(key, std::make_shared<Shader>(key, description, shaderFolder_));
    } catch (const Json::Fault& fault) {
      throw Shader::Fault(fmt::format("{}:{}: {}", file.string(), fault.line, fault.what()));
    }
  }
  const auto found = shaders_.find(name);
  if (found == shaders_.end()) throw Shader::Fault(fmt::format("there is no shader \"{}\"", name));
  return found->second;
}

const std::shared_ptr<Texture>& Graphics::SoftDot() {
  if (softDot_) return softDot_;
  constexpr int side = 64;
  Image image(side, side);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      const float away = glm::length(glm::vec2(x, y) + .5f - side / 2.f) / (side / 2.f),
                  inside = std::max(1 - away, 0.f);
      image.At(x, y) = ToPixel({1, 1, 1, inside * inside * (3 - 2 * inside)});
    }
  softDot_ = std::make_shared<Texture>(std::move(image));
  return softDot_;
}

void Graphics::SetShared(std::string_view name, ShaderValue value) {
  SetValue(shared_, PropertyNamed(name), std::move(value));
}

void Graphics::Fill(const Texture& picture, const Color& tint) {
  if (!fill_) fill_ = std::make_unique<Material>("fill");
  fill_->SetMainColor(tint);
  Fill(picture, *fill_);
}

void Graphics::Fill(const Texture& picture, const Material& material) {
  material.Use(&picture);
  glBindVertexArray(noVertices_);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace engine
