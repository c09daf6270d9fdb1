/*
 * Creates a role on its own object and steers her face, make-up and clothes, while look records
 * what was asked for. The setters write to both, which lets Current hand out a Look that Become
 * can take again. Clothes go through Cut as well, which notes the design and gives pieces named
 * "diy_" their fabric and colour. The role has to exist before anything else here is called, as
 * Role() and Mover() reach through role_.
 */
#include "app/showroom/Person.h"

#include "engine/frame/World.h"

namespace app {

using namespace engine;

void Person::OnRegister() {
  GameView::OnRegister();
  role_ = roles_->CreateTempRole("pavo", "Role", &Object(), false);
  Mover().SetController(GetWorld().assets->Load<AnimatorController>(animator));
  // Become gets a copy because it empties and refills look as it goes; handed look itself, it
  // would lose the shapes before it could apply them.
  Become(Look(look));
}

Look Person::Current() const {
  Look now = look;
  now.hair = Role().Dress().GetDressIdsByCategory("hair").front();
  now.clothes.clear();
  for (const std::string& id : Role().Dress().GetAllDressIds()) {
    // A design that was noted keeps its fabric and colour; any other garment gets cotton and the
    // default colour.
    const auto known = std::ranges::find(look.clothes, id, &Garment::name);
    now.clothes.push_back(known == look.clothes.end() ? Garment{.name = id, .color = {}} : *known);
  }
  return now;
}

void Person::Become(const Look& other) {
  // SetShape writes into look.shapes, so the old shapes are moved out before the loop. They stay
  // listed with weight 0: after {a: .5}, a look with {b: .3} leaves {a: 0, b: .3}.
  for (const auto& [shape, weight] : std::exchange(look.shapes, {})) SetShape(shape, 0);
  look.head = other.head;
  Role().Body().SetFace(look.head);
  for (const auto& [shape, weight] : other.shapes) SetShape(shape, weight);
  SetHairColor(other.hairColor);
  SetEyes(other.eyes, other.brows);
  SetLips(other.lips);
  SetSkin(other.skin);
  // Empty hair or an empty list of clothes means no change, not bare.
  if (!other.hair.empty()) Wear({.name = other.hair, .color = {}});
  if (!other.clothes.empty()) WearOnly(other.clothes);
}

void Person::WearOnly(const std::vector<Garment>& clothes) {
  std::vector<std::string> wanted, others;
  for (const Garment& garment : clothes) wanted.push_back(garment.name);
  Role().Dress().AddDressItem(wanted);
  // Pieces of a main category stay on even if they are not wanted. The rest are gathered first and
  // taken off after the loop, so Worn() is not changed while it is walked.
  for (const auto& [item, models, renderers] : Role().Body().Worn())
    if (!item->category->isMain && std::ranges::find(wanted, item->id) == wanted.end()) others.push_back(item->id);
  Role().Dress().RemoveDressItem(others);
  for (const Garment& garment : clothes) Cut(garment);
}

void Person::Wear(const Garment& garment) {
  Role().Dress().AddDressItem({garment.name});
  Cut(garment);
}

void Person::Cut(const Garment& design) {
  // One entry for each name, the latest design. Entries of clothes taken off remain, and Current
  // passes over them.
  std::erase_if(look.clothes, [&](const Garment& before) { return before.name == design.name; });
  look.clothes.push_back(design);
  const auto cloth = GetWorld().assets->Load<Material>("diy/fabric/fabric_" + design.fabric);
  const auto* worn = Role().Dress().GetDressItem(design.name);
  if (!cloth || !worn || !design.name.starts_with("diy_")) return;
  for (const auto& renderer : worn->ItemRenderers) {
    auto materials = renderer->SharedMaterials();
    for (auto& material : materials) {
      // Every material slot gets its own copy, so the colour does not reach the loaded fabric that
      // other garments share.
      material = std::make_shared<Material>(*cloth);
      material->SetMainColor(design.color);
    }
    renderer->SetMaterials(std::move(materials));
  }
  Role().Body().Fit();
}

void Person::SetHairColor(const std::string& color) {
  Role().Body().SetHairColor("role/hair/common/materials/" + color);
  look.hairColor = color;
}

void Person::SetEyes(const std::string& eyes, const std::string& brows) {
  Role().Body().SetTexture("EyeBall", "_MainTex", "cast/makeup/" + eyes);
  Role().Body().SetTexture("EyeBrow", "_MainTex", "cast/makeup/" + brows);
  look.eyes = eyes;
  look.brows = brows;
}

void Person::SetLips(const std::string& name) {
  Role().Body().SetTexture("Head", "_LayerTex1", name.empty() ? "" : "cast/makeup/" + name);
  look.lips = name;
}

void Person::SetSkin(const Color& color) {
  Role().Body().SetSkin(color);
  look.skin = color;
}

void Person::SetShape(const std::string& name, float weight) {
  look.shapes[name] = weight;
  Role().Body().SetShape(name, weight);
}

}  // namespace app
