// Lays out one uncut garment after another and follows all its lines with a finger of its own, to see that scissors get
// through.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/ui/Text.h"
#include "game/diy/Stand.h"
#include "game/diy/garment/Cutter.h"
#include "game/fashionshow/preparation/Stand.h"
#include "studio/tools/Following.h"

namespace app {

class CuttingTable : public framework::GameView {
 public:
  engine::Ref<game::DIYSceneTargetGroup> stand;
  engine::Ref<game::DIYObjectLocation> finished;  // what it will be, in small
  engine::Ref<studio::PavoSceneObjectFollow> camera;
  engine::Ref<engine::SceneObject> scissors;
  engine::Ref<engine::Text> count;
  FIELDS(CuttingTable, stand, finished, camera, scissors, count)
  OPERATIONS(CuttingTable, Switch)

  void Switch();  // begins, or stops

 private:
  void OnStart() override;
  engine::Routine CutAll();
  engine::Routine CutGarment(studio::DIYItemData garment);
  engine::Routine Follow(engine::Ref<game::DIYMeshCutter> cutter);
  std::vector<engine::Ref<game::DIYMeshCutter>> LayOut(const studio::DIYItemData& garment);
  void Look(engine::SceneObject& model);

  engine::Inject<studio::DIYConfigData> config_;
  engine::Running cutting_;
  int pieces_ = 0, fallen_ = 0;
  std::vector<engine::Connection> falls_;
};

}  // namespace app
