#include "studio/people/People.h"

#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "engine/run/PlayScript.h"
#include "studio/people/FigureView.h"

namespace studio {

void AddPeople(World& world) {
  world.types.Add<FigureView, PavoRoleShadow>();
  world.contexts.AddBinder("game", [](Context& game) { game.BindShared<PavoRoleControl, PavoRoleDressedSignal>(); });
}

void AddPeopleProbes(engine::PlayScript& script, World& world) {
  const auto add = [&](const char* name, auto ask) {
    script.AddProbe(name, [&world, ask](const engine::PlayScript::Words& about) -> std::string {
      PavoRoleEntity* role = world.contexts.Find("game")->Get<PavoRoleControl>()->CurRole.Get();
      return role ? ask(*role, about.at(0)) : "nobody";
    });
  };
  const auto say = [](bool yes) { return std::string(yes ? "yes" : "no"); };
  add("worn", [=](PavoRoleEntity& role, const std::string& item) { return say(role.Dress().ItemIsDressed(item)); });
  add("shape", [](PavoRoleEntity& role, const std::string& place) {
    return std::to_string(std::lround(role.GetRenderer(PavoRoleRendererID::Head)->ShapeWeight(std::stoi(place))));
  });
  add("dye", [=](PavoRoleEntity& role, const std::string& material) {
    const auto* hair = role.Body().Renderer("Hair");
    return say(hair && hair->SharedMaterials()[0]->name.ends_with(material));
  });
  add("painted", [=](PavoRoleEntity& role, const std::string& layer) {
    const auto paint = role.GetRenderer(PavoRoleRendererID::Head)->SharedMaterials()[0]->GetTexture(layer);
    return say(paint && std::ranges::any_of(paint->Pixels().Pixels(), [](const auto& pixel) { return pixel.a > 0; }));
  });
}

}  // namespace studio
