// Everything that the heroine can wear and change, kind by kind in a list. It is saved as the game saves it. The key X
// lets her vanish, and W brings her back; P puts all that can be worn into the log.
#pragma once

#include <functional>

#include "engine/object/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/looks/ShapingRoleData.h"
#include "game/looks/Strangers.h"
#include "studio/tools/Sparkle.h"

namespace engine {
class Camera;
class RawPicture;
class RenderTexture;
}  // namespace engine

namespace app {

class Salon : public framework::GameView {
 public:
  engine::Ref<engine::Camera> camera;
  engine::Ref<engine::Text> title;
  engine::Ref<engine::ScrollView> list;
  std::shared_ptr<engine::Template> cell;
  engine::Ref<engine::SceneObject> lineUp;  // the popup with everybody's picture
  engine::Ref<engine::RawPicture> lineUpPicture;
  FIELDS(Salon, camera, title, list, cell, lineUp, lineUpPicture)
  OPERATIONS(Salon, NextKind, LastKind, ComeCloser, ShowLineUp)

  void NextKind() { ShowKind(kind_ + 1); }
  void LastKind();
  void ComeCloser();  // and back
  void ShowLineUp();

  struct Kind;

 private:
  struct Cell {
    std::string name;  // of a garment
    int index;         // of anything else
    engine::Ref<engine::Toggle> toggle;
  };
  void OnStart() override;
  void OnUpdate(float seconds) override;
  void OnDestroy() override;
  void ShowKind(std::size_t kind);
  void AddCell(const std::string& name, int index);
  void Choose(const std::string& name, int index, bool on);
  void ShowWorn();
  engine::Routine FilmCells();
  engine::Routine FilmLineUp();

  engine::Inject<studio::PavoAssetControl> wardrobe;
  engine::Inject<studio::PavoRoleControl> roles;
  engine::Inject<game::GameGlobalData> globalData;
  engine::Inject<game::ShapingRoleData> looks;
  engine::Inject<game::Strangers> strangers;
  engine::Inject<engine::Random> random;
  engine::Ref<studio::PavoRoleEntity> heroine_;
  std::size_t kind_ = 0;
  std::vector<Cell> cells_;
  engine::Ref<studio::PavoShowModelFadeView> appearing_;
  engine::Ref<studio::PavoRoleEntity> double_;
  engine::Running filming_, lining_;
  bool close_ = false;
  glm::vec3 far_{0};  // where the camera sees all of her
  std::vector<engine::Connection> taps_;
};

}  // namespace app
