// Many small pictures that fly, fade and vanish: confetti, sparks, a touch on the screen. They live in their object's
// space and face the viewer.
#pragma once

#include "engine/device/Random.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace engine {

struct Span {  // each particle takes a value from it
  float from = 0, to = 0;
  FIELDS(Span, from, to)
};

struct Particle {
  glm::vec3 at{0}, speed{0};
  float size = 1, angle = 0, turn = 0;  // metres, degrees, degrees a second
  float age = 0, life = 1;
  int kind = 0;  // which of the sprites
  Color tint;
};

class ParticleSystem final : public Renderer {
 public:
  std::vector<std::shared_ptr<Sprite>> sprites;  // one of them each; without any, a soft dot
  float seconds = 1;                             // for how long it gives off new ones
  bool loops = false;
  float rate = 10;  // new ones a second
  int burst = 0;    // at once at the start
  int most = 500;
  glm::vec3 area{0};  // they start anywhere in this box, or on its middle
  glm::vec3 direction{0, 1, 0};
  float spread = 25;  // degrees to each side of the direction; 180 is everywhere
  Span speed{1, 1}, life{1, 1}, size{.1f, .1f}, angle, turn;
  glm::vec3 gravity{0};
  float drag = 0;                      // share of the speed lost in a second
  std::vector<float> sizes{1};         // over life, evenly spread; times the size
  std::vector<Color> colors{Color()};  // the same
  std::vector<Color> tints;            // one of them each
  bool playOnShow = true;
  bool autoDestroy = false;  // the whole object, once the last one is gone
  FIELDS(ParticleSystem, sprites, seconds, loops, rate, burst, most, area, direction, spread, speed, life, size, angle,
         turn, gravity, drag, sizes, colors, tints, playOnShow, autoDestroy, order, materials_)

  void Play();  // from the start
  void Stop();  // no new ones; those that fly finish
  void Clear();
  void PlayAll() const;  // with all below this object
  void StopAll() const;
  bool IsPlaying() const { return playing_; }
  bool IsAlive() const { return playing_ || !particles_.empty(); }
  std::vector<Particle>& Particles() { return particles_; }  // code may set them, too

  Bounds WorldBounds() const override;
  void Draw(const View& view) override;
  bool ShowsNothing() const override { return particles_.empty(); }
  void Advance(float seconds);

 private:
  void OnEnable() override;
  void OnUpdate(float seconds) override { Advance(seconds); }
  void Emit(int count);

  std::vector<Particle> particles_;
  Random random_{1};
  bool playing_ = false;
  float time_ = 0, owed_ = 0;
};

}  // namespace engine
