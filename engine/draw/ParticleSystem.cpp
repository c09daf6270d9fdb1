#include "engine/draw/ParticleSystem.h"

#include <cmath>

#include "engine/draw/Batch.h"
#include "engine/draw/Graphics.h"
#include "engine/object/SceneObject.h"

namespace engine {
namespace {

Color Between(const Color& a, const Color& b, float t) {
  return {std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t), std::lerp(a.b, b.b, t), std::lerp(a.a, b.a, t)};
}
float Between(float a, float b, float t) {
  return std::lerp(a, b, t);
}

// Values spread evenly from birth to end.
template <class T>
T Over(const std::vector<T>& values, float share) {
  if (values.empty()) return T{};
  const float place = share * static_cast<float>(values.size() - 1);
  const std::size_t at = std::min(static_cast<std::size_t>(place), values.size() - 1);
  return at + 1 == values.size() ? values[at] : Between(values[at], values[at + 1], place - static_cast<float>(at));
}

Color operator*(const Color& a, const Color& b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

}  // namespace

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  if (playOnShow) Play();
}

void ParticleSystem::Play() {
  playing_ = true;
  time_ = owed_ = 0;
  Emit(burst);
}

void ParticleSystem::Stop() {
  playing_ = false;
}
void ParticleSystem::Clear() {
  particles_.clear();
}

void ParticleSystem::PlayAll() const {
  for (ParticleSystem* system : Object().FindAll<ParticleSystem>()) system->Play();
}
void ParticleSystem::StopAll() const {
  for (ParticleSystem* system : Object().FindAll<ParticleSystem>()) system->Stop();
}

void ParticleSystem::Emit(int count) {
  const auto pick = [&](const Span& span) { return random_.Float(span.from, span.to); };
  const glm::vec3 ahead = glm::length(direction) > 0 ? glm::normalize(direction) : glm::vec3(0, 1, 0);
  const glm::vec3 side =
      glm::normalize(glm::cross(ahead, std::abs(ahead.z) < .9f ? glm::vec3(0, 0, 1) : glm::vec3(1, 0, 0)));
  for (; count > 0 && std::ssize(particles_) < most; --count) {
    Particle particle;
    particle.at = area * glm::vec3(random_.Float(-.5f, .5f), random_.Float(-.5f, .5f), random_.Float(-.5f, .5f));
    const glm::quat tilt = glm::angleAxis(glm::radians(random_.Float(0, spread)), side);
    const glm::quat about = glm::angleAxis(glm::radians(random_.Float(0, 360)), ahead);
    particle.speed = about * (tilt * ahead) * pick(speed);
    particle.size = pick(size);
    particle.angle = pick(angle);
    particle.turn = pick(turn);
    particle.life = std::max(pick(life), 1e-3f);
    particle.kind = random_.Integer(0, static_cast<int>(sprites.size()));
    if (!tints.empty())
      particle.tint = tints[static_cast<std::size_t>(random_.Integer(0, static_cast<int>(tints.size())))];
    particles_.push_back(particle);
  }
}

void ParticleSystem::Advance(float passed) {
  for (Particle& particle : particles_) {
    particle.age += passed;
    particle.speed += gravity * passed;
    particle.speed *= std::exp(-drag * passed);
    particle.at += particle.speed * passed;
    particle.angle += particle.turn * passed;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
  if (playing_) {
    time_ += passed;
    owed_ += passed * rate;
    const float whole = std::floor(owed_);
    owed_ -= whole;
    Emit(static_cast<int>(whole));
    if (time_ >= seconds) loops ? Play() : Stop();
  }
  if (autoDestroy && !IsAlive()) Object().Destroy();
}

Bounds ParticleSystem::WorldBounds() const {
  const glm::vec3 place = GetTransform().Position();
  return {place, place};  // its place decides what it covers
}

void ParticleSystem::Draw(const View& view) {
  const Material* own = MaterialAt(0);
  const Material* material = own ? own : view.flat;
  const glm::mat4& toWorld = GetTransform().Matrix();
  const float scale = glm::length(glm::vec3(toWorld[0]));
  for (const Particle& particle : particles_) {
    const float share = particle.age / particle.life;
    const float width = particle.size * Over(sizes, share) * scale;
    if (width <= 0) continue;
    const float angle = glm::radians(particle.angle), c = std::cos(angle), s = std::sin(angle);
    const glm::vec3 right = view.right * c + view.up * s, up = view.up * c - view.right * s;
    view.batch.SetTransform(glm::mat4(glm::vec4(right * width, 0), glm::vec4(up * width, 0), glm::vec4(view.forward, 0),
                                      toWorld * glm::vec4(particle.at, 1)));
    const Color color = Over(colors, share) * particle.tint;
    const Rect place{-.5f, -.5f, 1, 1};
    if (sprites.empty()) {
      view.batch.Quad(*Graphics::Get().SoftDot(), place, {0, 0, 1, 1}, color, material);
    } else {
      const Sprite* sprite = sprites[static_cast<std::size_t>(particle.kind) % sprites.size()].get();
      if (!sprite) continue;
      const float height = sprite->size.y / std::max(sprite->size.x, 1e-6f);
      view.batch.Simple(*sprite, {-.5f, -height / 2, 1, height}, color, material);
    }
  }
}

}  // namespace engine
