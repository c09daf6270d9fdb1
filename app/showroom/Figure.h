// A person of the showroom: one skeleton that carries body, head, hair and clothes, each chosen by name. Whatever is
// put on or taken off is so within the call.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/Animator.h"
#include "engine/draw/Renderer.h"
#include "engine/object/ComponentTypes.h"

namespace app {

enum class Slot { Dress, Top, Bottom, Skirt, Jacket, Shoes, Necklace, Earrings, Glasses };
std::optional<Slot> SlotOf(std::string_view garment);  // none for what is no garment

// "dress_001_004" is a model of the wardrobe in its fourth colour; "diy_jacket_001" one of the player's own, which
// takes a fabric and a colour.
struct Garment {
  std::string name, fabric = "cotton";
  engine::Color color;
  FIELDS(Garment, name, fabric, color)

  std::string Folder() const;  // where all of its kind lie
  std::string Model() const;   // its template
  // In the order of those with which the template comes.
  std::vector<std::shared_ptr<engine::Material>> Materials(engine::Assets& assets,
                                                           const engine::Renderer& renderer) const;
};

struct Look {
  std::string head = "head";
  std::string hair = "hair_001_001";
  std::string hairColor = "haircolor_001";
  std::string eyes = "eye_003", brows = "eyebrow_001", lips = "lipstick_001";
  engine::Color skin{1, .894f, .824f};
  engine::OrderedMap<std::string, float> shapes;  // of the face, 0 to 1
  std::vector<Garment> clothes;
  FIELDS(Look, head, hair, hairColor, eyes, brows, lips, skin, shapes, clothes)
};

struct People {  // an asset
  std::vector<Look> people;
  FIELDS(People, people)
};

class Figure : public engine::Component {
 public:
  std::string animator = "TShowAnimator";  // the controller that moves her
  FIELDS(Figure, animator, look_)

  const Look& Current() const { return look_; }
  void SetLook(const Look& look) { look_ = look; }  // for one that is still asleep
  void Become(const Look& look);

  void WearOnly(const std::vector<Garment>& clothes);
  void Wear(const Garment& garment);  // takes off what cannot be worn with it
  void TakeOff(Slot slot);
  const Garment* Worn(Slot slot) const;

  void SetHead(const std::string& name);
  void SetHair(const std::string& name, const std::string& color);
  void SetEyes(const std::string& eyes, const std::string& brows);
  void SetLips(const std::string& name);
  void SetSkin(const engine::Color& color);
  void SetShape(const std::string& name, float weight);

  engine::Animator& Mover() const { return *mover_; }

 private:
  struct Piece {
    Garment garment;
    Slot slot;
    engine::Ref<engine::SceneObject> object;
    std::vector<std::shared_ptr<engine::Material>> materials;
  };
  void OnCreate() override;
  engine::SceneObject* Attach(const std::string& model);
  void PutOn(const Garment& garment);
  void Remove(std::size_t piece);
  void Fit();  // what depends on all that she wears: heels, skirt, lining, what a jacket covers
  engine::Material* FaceMaterial(std::string_view part) const;
  void Paint(std::string_view part, std::string_view property, const std::string& makeup);

  Look look_;
  engine::Ref<engine::Animator> mover_;
  engine::Ref<engine::SceneObject> body_, head_, hair_;
  std::vector<Piece> pieces_;
};

}  // namespace app
