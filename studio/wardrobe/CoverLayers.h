// The places on a body that clothes take. Two things with a common one are never worn together.
#pragma once

#include "engine/data/Record.h"

namespace studio {

enum class PavoDressCoverLayer : std::uint32_t {  // a bit each, and some that take several at once
  None = 0,
  Head_Skin = 1,
  Head_Eyeball = 2,
  Head_Eyebrow = 4,
  Head_Eyelash = 8,
  Head_Hair = 16,
  Head_Hat = 32,
  Head_Glasses = 64,
  Head_Earring = 128,
  Top_Skin = 256,
  Top_Base = 512,
  Top_Coat = 1024,
  Top_Necklace = 2048,
  Top_Bracelet = 4096,
  Top_Gloves = 8192,
  Bottom_Skin = 16384,
  Bottom_Base = 32768,
  Bottom_Stocking = 65536,
  Bottom_Pants = 131072,
  Bottom_Shoes = 262144,
  Top_Backpack = 524288,
  Other_Prop = 1048576,
  Jacket = 2097152,
  Body = Top_Skin | Bottom_Skin,
  Dress = Top_Coat | Bottom_Pants | Jacket,
  Spa_Hat = Head_Hair | Head_Hat,
  Other_Prop_Glasses = Head_Glasses | Other_Prop,
};
ENUM_NAMES(PavoDressCoverLayer, None, Head_Skin, Head_Eyeball, Head_Eyebrow, Head_Eyelash, Head_Hair, Head_Hat,
           Head_Glasses, Head_Earring, Top_Skin, Top_Base, Top_Coat, Top_Necklace, Top_Bracelet, Top_Gloves,
           Bottom_Skin, Bottom_Base, Bottom_Stocking, Bottom_Pants, Bottom_Shoes, Top_Backpack, Other_Prop, Jacket,
           Body, Dress, Spa_Hat, Other_Prop_Glasses)

constexpr PavoDressCoverLayer operator|(PavoDressCoverLayer a, PavoDressCoverLayer b) {
  return static_cast<PavoDressCoverLayer>(static_cast<std::uint32_t>(a) | static_cast<std::uint32_t>(b));
}
constexpr bool IsCoverLayerConflicted(PavoDressCoverLayer a, PavoDressCoverLayer b) {
  return (static_cast<std::uint32_t>(a) & static_cast<std::uint32_t>(b)) != 0;
}

}  // namespace studio

template <>
struct engine::TypeOf<studio::PavoDressCoverLayer> {  // names, with commas between them
  static void Read(studio::PavoDressCoverLayer& to, const Json& from, Reading& reading);
  static Json Write(const studio::PavoDressCoverLayer& from) { return static_cast<std::int64_t>(from); }
};
