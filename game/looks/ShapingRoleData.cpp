#include "game/looks/ShapingRoleData.h"

namespace game {
namespace {

struct Part {
  ShapingCategory category;
  int GameRoleDB::* field;
  int firstShape = -1;  // of six in her head; none for what is no shape
};
constexpr Part parts[] = {
    {ShapingCategory::Mouth, &GameRoleDB::mouthsize, 0}, {ShapingCategory::Face, &GameRoleDB::facesize, 6},
    {ShapingCategory::Nose, &GameRoleDB::nosesie, 12},   {ShapingCategory::Eye, &GameRoleDB::eyesize, 18},
    {ShapingCategory::Skin, &GameRoleDB::skincolor},     {ShapingCategory::HairColor, &GameRoleDB::hairColorIndex},
    {ShapingCategory::Eyecolor, &GameRoleDB::eyeball},   {ShapingCategory::Eyebrow, &GameRoleDB::eyebrow},
};

struct ShapingWholeFaceData {
  const char* hairID;
  int choices[std::size(parts)];  // in their order
};
constexpr ShapingWholeFaceData wholeFaces[] = {
    {"hair_021_001", {0, 1, 1, 5, 1, 1, 0, 0}},  {"hair_013_001", {2, 4, 4, 1, 6, 10, 4, 5}},
    {"hair_012_001", {3, 3, 3, 4, 0, 8, 2, 0}},  {"hair_000_001", {1, 2, 0, 2, 3, 21, 1, 0}},
    {"hair_003_001", {5, 5, 5, 3, 5, 17, 8, 0}}, {"hair_022_001", {3, 0, 2, 0, 0, 20, 1, 0}},
};

constexpr int choices = 6;           // of each shape
constexpr float flowSeconds = .25f;  // in which a face takes on a new shape

constexpr std::uint32_t skinColors[] = {0xFFF0E8, 0xFFE5D5, 0xFACACD, 0xECB697, 0xE5A788, 0xCE7F58, 0x925435, 0x6F3D24};

engine::Color SkinColor(int index) {
  const std::uint32_t color = skinColors[index];
  const auto channel = [&](int shift) { return static_cast<float>(color >> shift & 255) / 255; };
  return {channel(16), channel(8), channel(0)};
}

const Part* Find(ShapingCategory category) {
  const auto* part = std::ranges::find(parts, category, &Part::category);
  return part == std::end(parts) ? nullptr : part;
}

}  // namespace

void ShapingRoleData::SetRoleData(PavoRoleEntity& role, const GameRoleDB& look) {
  for (const Part& part : parts) SetPart(role, part.category, look.*part.field);
  SetAllMakeupData(role, look.makeup);
}

void ShapingRoleData::SetRoleData(PavoRoleEntity& role, const TownLook& look) {
  role.Become(look);
  if (!look.makeup.empty()) SetAllMakeupData(role, look.makeup);
}

PavoRoleEntity* ShapingRoleData::CreateTempRole(const TownLook& look, const std::string& roleName,
                                                SceneObject* parent) {
  PavoRoleEntity* role = roleControl->CreateTempRole("common", roleName, parent, false, look.clothes);
  if (role) SetRoleData(*role, look);
  return role;
}

void ShapingRoleData::SetAllMakeupData(PavoRoleEntity& role, const std::vector<GameCharacterMakeupData>& makeup) {
  std::vector<studio::PavoMakeupItemData> items;
  for (const auto& [category, index] : makeup)
    if (const auto* kind = GameMakeupFaceData::GetCategoryData(category); kind && index >= 0 && index < kind->count)
      items.push_back({kind, index});
  artist_.Paint(role, items);
}

PavoRoleEntity* ShapingRoleData::GetMainRole(GameRoleID id) {
  const char* name = std::ranges::find(GameGlobalData::MainRoleNames, id, &GameGlobalData::RoleName::role)->name;
  PavoRoleEntity* role = roleControl->GetOrCreateMainRole(GameGlobalData::GetRoleConfigID(id), name, true);
  if (!role || !loaded_.insert(id).second) return role;
  SetRoleData(*role, globalData->roleInfos(id));
  role->Object().SetActive(false);  // until a scene has a place for her
  return role;
}

void ShapingRoleData::ResetHeadTexture(PavoRoleEntity& role) {
  for (const char* layer : {"_LayerTex1", "_LayerTex2"}) role.Body().SetTexture("Head", layer, "");
}

void ShapingRoleData::ChangeRoleAllShapingSet(PavoRoleEntity& role, int index) {
  for (std::size_t i = 0; i < std::size(parts); ++i)
    globalData->curRoleInfos().*parts[i].field = wholeFaces[index].choices[i];
  globalData->SaveRoleInfos();
  SetPart(role, ShapingCategory::Role, index, flowSeconds);
}

void ShapingRoleData::Choose(PavoRoleEntity& role, ShapingCategory category, int index) {
  if (category == ShapingCategory::Role) return ChangeRoleAllShapingSet(role, index);
  const Part* part = Find(category);
  if (!part) return;
  if (part->firstShape < 0 || (0 <= index && index < choices)) {
    globalData->curRoleInfos().*part->field = index;
    globalData->SaveRoleInfos();
  }
  SetPart(role, category, index, flowSeconds);
}

bool ShapingRoleData::GetItemSelect(ShapingCategory category, int index) const {
  const Part* part = Find(category);
  return part && globalData->curRoleInfos().*part->field == index;
}

void ShapingRoleData::SetPart(PavoRoleEntity& role, ShapingCategory category, int index, float seconds) {
  switch (category) {
    case ShapingCategory::Skin:
      if (index >= 0 && index < std::ssize(skinColors)) role.Body().SetSkin(SkinColor(index));
      break;
    case ShapingCategory::HairColor:
      if (const auto* color = hairColors->GetHairColorConfigDataById(index)) role.Body().SetHairColor(color->m_path);
      break;
    case ShapingCategory::Eyecolor:
      role.Body().SetTexture("EyeBall", "_MainTex", fmt::format("texture/eyecolor/eye_{:03}", index + 1));
      break;
    case ShapingCategory::Eyebrow:
      role.Body().SetTexture("EyeBrow", "_MainTex", fmt::format("texture/eyebrow/eyebrow_{:03}", index + 1));
      break;
    case ShapingCategory::Role:
      role.Dress().AddDressItem({wholeFaces[index].hairID});
      for (std::size_t i = 0; i < std::size(parts); ++i)
        SetPart(role, parts[i].category, wholeFaces[index].choices[i], seconds);
      break;
    default:
      Shape(role, category, index, seconds);
  }
}

void ShapingRoleData::Shape(PavoRoleEntity& role, ShapingCategory category, int index, float seconds) {
  auto* head = role.GetRenderer(studio::PavoRoleRendererID::Head);
  const int first = Find(category)->firstShape;
  if (!head || head->ShapeCount() < first + choices) return;
  std::array<float, choices> before;
  for (int i = 0; i < choices; ++i) before[static_cast<std::size_t>(i)] = head->ShapeWeight(first + i) / 100;
  const auto flow = [&role, head, first, before, index](float share) {
    for (int i = 0; i < choices; ++i) {
      const auto& name = head->mesh->Data().shapes[static_cast<std::size_t>(first + i)].name;
      role.Body().SetShape(name, std::lerp(before[static_cast<std::size_t>(i)], i == index ? 1.f : 0.f, share));
    }
  };
  if (seconds == 0) return flow(1);
  engine::Tweens& tweens = role.GetWorld().tweens;
  tweens.Cancel(flows_[category]);
  flows_[category] = tweens.Run(head->Object(), seconds, flow);  // ends with her head
}

}  // namespace game
