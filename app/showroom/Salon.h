// Everything that a figure can wear and change, kind by kind in a list. Each cell shows a double of her who has it on.
#pragma once

#include <functional>

#include "app/showroom/Person.h"
#include "engine/object/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace engine {
class Camera;
class RawPicture;
class RenderTexture;
}  // namespace engine

namespace app {

class Salon : public framework::GameView {
 public:
  engine::Ref<Person> figure;
  engine::Ref<engine::Camera> camera;
  engine::Ref<engine::Text> title;
  engine::Ref<engine::ScrollView> list;
  std::shared_ptr<engine::Template> cell;
  engine::Ref<engine::SceneObject> lineUp;  // the popup with everybody's picture
  engine::Ref<engine::RawPicture> lineUpPicture;
  std::shared_ptr<People> people;
  FIELDS(Salon, figure, camera, title, list, cell, lineUp, lineUpPicture, people)
  OPERATIONS(Salon, NextKind, LastKind, ComeCloser, ShowLineUp)

  void NextKind() { ShowKind(kind_ + 1); }
  void LastKind();
  void ComeCloser();  // and back
  void ShowLineUp();

  struct Kind;

 private:
  struct Cell {
    std::string item;
    engine::Ref<engine::Toggle> toggle;
  };
  void OnStart() override;
  void ShowKind(std::size_t kind);
  void Choose(const std::string& item, bool on);
  void ShowWorn();
  engine::Routine FilmCells();
  engine::Routine FilmLineUp();

  engine::Inject<studio::PavoAssetControl> wardrobe;
  std::size_t kind_ = 0;
  std::vector<Cell> cells_;
  engine::Ref<Person> double_;
  engine::Running filming_, lining_;
  bool close_ = false;
  glm::vec3 far_{0};  // where the camera sees all of her
  std::vector<engine::Connection> taps_;
};

}  // namespace app
