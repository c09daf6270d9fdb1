#include "game/looks/Sparks.h"

#include "engine/frame/World.h"
#include "studio/core/Audio.h"
#include "studio/core/Load.h"

namespace game {

void PlayDressEffect(studio::PavoRoleEntity& role, const studio::PavoDressItemHolder& item) {
  constexpr glm::vec3 beforeHer{0, 0, .25f};
  constexpr const char* ofDesigns = "Particle_suit";
  World& world = role.GetWorld();
  const std::string effect = item.id.starts_with("diy") ? ofDesigns : item.kind->effect;
  if (effect.empty()) return;
  if (SceneObject* sparks = studio::PavoLoad::Instantiate(world, effect, &role.Object(), engine::Stay::Local))
    sparks->transform.SetPosition(sparks->transform.Position() + beforeHer);
  world.contexts.Find("game")->Get<studio::PavoAudio>()->PlaySound(studio::PavoAudioID::Button_Click_07, false);
}

}  // namespace game
