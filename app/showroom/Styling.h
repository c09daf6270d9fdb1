// Gives the figure beside it one look after the other, by buttons and keys.
#pragma once

#include "app/showroom/Person.h"

namespace app {

class Styling : public engine::Component {
 public:
  std::vector<std::vector<Garment>> outfits;
  std::vector<std::string> hairs, hairColors, eyes;
  std::vector<std::string> faces;  // shapes, of which she has one at a time
  std::vector<engine::Color> skins;
  FIELDS(Styling, outfits, hairs, hairColors, eyes, faces, skins)
  OPERATIONS(Styling, NextOutfit, NextHair, NextHairColor, NextFace, NextSkin, NextEyes)

  void NextOutfit();
  void NextHair();
  void NextHairColor();
  void NextFace();
  void NextSkin();
  void NextEyes();

  Person& Model() const { return *Object().Get<Person>(); }

 private:
  void OnUpdate(float seconds) override;

  std::size_t outfit_ = 0, face_ = 0;
};

}  // namespace app
