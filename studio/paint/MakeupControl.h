// Make-up on somebody's face: the finger paints what it meets, in the layer of the kind of make-up that was chosen.
//
//   makeup.Init(heroine);                                    // who has a clean face then
//   makeup.SetCategoryData(lipstick);
//   makeup.SetItemData("texture/lipstick/lipstick_002");
//   makeup.OnPaint(finger);                                  // where it is on the screen, and so on, until
//   makeup.OnPaintEnd();
//   makeup.Clear();                                          // the scene ends; she stays as she is
#pragma once

#include "engine/draw/Collider.h"
#include "studio/paint/PaintKit.h"
#include "studio/people/Role.h"

namespace studio {

enum class PavoMakeupPaintLayer { Head_Layer1, Head_Layer2, EyeLash };  // a texture of her face each

// A kind of make-up. Kinds may share a texture: there each has a layer of its own.
struct PavoMakeupCategoryData {
  PavoMakeupPaintLayer PaintLayer;
  int paintLayerId;
  float BrushSize;            // in pixels of the texture
  const char* paintMaskPath;  // where it belongs; none: everywhere
};

class PavoMakeupControl {
 public:
  void Init(PavoRoleEntity& role);
  void Clear();

  void SetCategoryData(const PavoMakeupCategoryData& category);
  void SetItemData(const std::string& texturePath);  // its colours
  bool OnPaint(glm::vec2 screen);                    // whether it met her face
  bool OnPaintEnd();                                 // whether the stroke did
  void OnClear();                                    // wipes the chosen kind off, all of it

 private:
  class PavoMakeupControlPaint {  // of one texture
   public:
    PavoMakeupControlPaint(SkinnedMeshRenderer& renderer, PavoMakeupPaintLayer layer);
    PavoMakeupControlPaint(const PavoMakeupControlPaint&) = delete;
    ~PavoMakeupControlPaint();

    bool OnPaint(glm::vec2 screen);

    PavoMakeupPaintKit kit;

   private:
    Ref<SkinnedMeshRenderer> m_Renderer;
    Ref<engine::MeshCollider> m_MeshCollider;
    bool m_UseUV2;
  };

  Ref<PavoRoleEntity> role_;
  std::map<PavoMakeupPaintLayer, PavoMakeupControlPaint> m_ControlExecutorDic;
  PavoMakeupControlPaint* m_CurrControlExecutor = nullptr;
  bool m_PaintValid = false;
};

}  // namespace studio
