#include "engine/draw/SceneLight.h"

#include "engine/draw/Stage.h"
#include "engine/frame/World.h"

namespace engine {

void SceneLight::OnEnable() {
  if (Stage* stage = GetWorld().stage) stage->Add(*this);
}

void SceneLight::OnDisable() {
  if (Stage* stage = GetWorld().stage) stage->Remove(*this);
}

}  // namespace engine
