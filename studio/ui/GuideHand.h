// A hand that shows where to drag: it presses at one place and moves to another. One serves the whole screen.
//
//   PZGuideDrag::Create(canvas).Play(brush.transform.Position(), face, true);
#pragma once

#include "engine/object/ComponentTypes.h"
#include "engine/ui/Picture.h"
#include "studio/Fwd.h"

namespace studio {

class PZGuideDrag : public Component {
 public:
  Ref<engine::Picture> m_HandeImage;
  std::vector<std::shared_ptr<engine::Sprite>> m_SpriteList;  // it presses
  int FingerMaxNum = 3;                                       // times, if it does not go on for ever
  FIELDS(PZGuideDrag, m_HandeImage, m_SpriteList, FingerMaxNum)

  static PZGuideDrag* Instance(const World& world);            // null before the first Create
  static PZGuideDrag& Create(SceneObject& parent);             // the one there is, else a new one
  void Play(glm::vec3 startPos, glm::vec3 endPos, bool loop);  // places in the world
  void Stop();

 private:
  Routine Show(glm::vec3 from, glm::vec3 to, bool loop);
};

}  // namespace studio
