// Spectators along a runway. A few people are filmed once, in some moments of their applause; then everybody is a card
// that shows one of them: sixty live figures would be far too slow without a graphics card.
#pragma once

#include "app/showroom/Figure.h"

namespace engine {
class RenderTexture;
}

namespace app {

class Crowd : public engine::Renderer {
 public:
  std::shared_ptr<People> people;
  int count = 60;
  float aisle = 1.55f;                                          // from the middle to the first ones
  float length = 7;                                             // of the runway, from this object towards +z
  float floor = -.3f;                                           // lower than the runway
  engine::Color near{.86f, .76f, .92f}, far{.50f, .38f, .66f};  // the hall's light on those in front and at the back
  FIELDS(Crowd, people, count, aisle, length, floor, near, far, order)

  Crowd() { order = -50; }
  engine::Bounds WorldBounds() const override;
  void Draw(const engine::View& view) override;

 private:
  struct Guest {
    glm::vec3 place;
    std::size_t person;
    float beat;  // when in the applause
    bool mirrored;
  };
  void OnStart() override;
  void OnUpdate(float seconds) override;
  engine::Routine FilmAll();

  std::shared_ptr<engine::RenderTexture> cards_;  // a row for each person
  std::unique_ptr<engine::Material> material_;
  std::vector<Guest> guests_;
  std::vector<float> arrived_;         // by person: 0 to 1
  std::vector<engine::Rect> painted_;  // by person and moment
  float time_ = 0;
};

}  // namespace app
