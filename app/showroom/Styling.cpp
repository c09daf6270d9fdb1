#include "app/showroom/Styling.h"

#include <SDL_keycode.h>

#include <algorithm>

#include "engine/frame/World.h"
#include "engine/input/Input.h"

namespace app {
namespace {

using namespace engine;

struct Key {
  int key;
  void (Styling::*act)();
};
constexpr Key keys[] = {{SDLK_o, &Styling::NextOutfit}, {SDLK_h, &Styling::NextHair}, {SDLK_c, &Styling::NextHairColor},
                        {SDLK_f, &Styling::NextFace},   {SDLK_s, &Styling::NextSkin}, {SDLK_e, &Styling::NextEyes}};

template <class T>
const T& After(const std::vector<T>& all, const T& current) {
  const auto found = std::ranges::find(all, current);
  return found == all.end() || found + 1 == all.end() ? all.front() : found[1];
}

}  // namespace

void Styling::OnUpdate(float) {
  for (const auto& [key, act] : keys)
    if (GetWorld().machine.input->IsPressed(key)) (this->*act)();
}

void Styling::NextOutfit() {
  if (!outfits.empty()) Model().WearOnly(outfits[outfit_++ % outfits.size()]);
}

void Styling::NextHair() {
  if (!hairs.empty()) Model().Wear({.name = After(hairs, Model().Current().hair), .color = {}});
}

void Styling::NextHairColor() {
  if (!hairColors.empty()) Model().SetHairColor(After(hairColors, Model().look.hairColor));
}

void Styling::NextFace() {
  if (faces.empty()) return;
  Model().SetShape(faces[face_], 0);
  face_ = (face_ + 1) % faces.size();
  Model().SetShape(faces[face_], 1);
}

void Styling::NextSkin() {
  if (!skins.empty()) Model().SetSkin(After(skins, Model().look.skin));
}

void Styling::NextEyes() {
  if (!eyes.empty()) Model().SetEyes(After(eyes, Model().look.eyes), Model().look.brows);
}

}  // namespace app
