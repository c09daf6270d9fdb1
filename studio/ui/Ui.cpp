#include "studio/ui/Ui.h"

#include "engine/frame/World.h"
#include "studio/ui/Decorations.h"
#include "studio/ui/GuideHand.h"
#include "studio/ui/ItemList.h"
#include "studio/ui/Panels.h"
#include "studio/ui/SpecialButtons.h"
#include "studio/ui/VersionInfo.h"

namespace studio {

void AddUi(World& world) {
  world.types.Add<BackButtonListenHelper, CircularProgressBar, CommonGenericPopup, DestroySelf, GameParticleItemView,
                  GameStarMoveView, ItemCell, ItemList, ParticleAutoDestory, ParticleDestroy, PavoLockableStateControl,
                  PavoScrollControl, PavoScrollDragButton, PavoStartButton, PavoUIAnchor, PavoUIBgTile9ScaleView,
                  PavoUIDragButton, PavoUIProgressView, PavoVCSInfoDisplayer, PZGuideDrag, PZRotate, RotateGuide,
                  SafeAreaChildAntiFitter, SafeAreaFitter, SceneObjMoveControl, SpriteAnimation, SpriteChangeAnimation,
                  UIAutoActive, UIAutoRotate, UIAutoTransform>();
}

}  // namespace studio
