// Somebody of the show-room: one of the studio's people, who looks as content says and remembers how.
#pragma once

#include "engine/assets/RecordAsset.h"
#include "studio/people/Role.h"

namespace app {

struct Garment {
  std::string name, fabric = "cotton";  // designs come without cloth and colour of their own
  engine::Color color;
  FIELDS(Garment, name, fabric, color)
};

struct Look {
  std::string head = "head";
  std::string hair;  // empty: what she has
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

class Person : public framework::GameView {
 public:
  std::string animator = "TShowAnimator";  // the controller that moves her
  Look look;
  FIELDS(Person, animator, look)

  Look Current() const;  // with what she wears now
  void Become(const Look& other);
  void WearOnly(const std::vector<Garment>& clothes);
  void Wear(const Garment& garment);

  void SetHairColor(const std::string& color);
  void SetEyes(const std::string& eyes, const std::string& brows);
  void SetLips(const std::string& name);
  void SetSkin(const engine::Color& color);
  void SetShape(const std::string& name, float weight);

  studio::PavoRoleEntity& Role() const { return *role_; }
  engine::Animator& Mover() const { return role_->Body().Mover(); }

 private:
  void OnRegister() override;
  void Cut(const Garment& design);

  engine::Inject<studio::PavoRoleControl> roles_;
  engine::Ref<studio::PavoRoleEntity> role_;
};

}  // namespace app
