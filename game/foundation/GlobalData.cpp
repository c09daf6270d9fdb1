#include "game/foundation/GlobalData.h"

namespace game {
namespace {

GameRoleDB Look(GameRoleID role, std::string name, int eyeball, int eyebrow, int skin, int face, int eye, int nose,
                int mouth, int hair) {
  return {role, std::move(name), eyeball, eyebrow, skin, face, eye, nose, mouth, hair, {}};
}

constexpr int modelLooks[GameGlobalData::modelCount][8] = {
    // eyeball, eyebrow, skin, face, eye, nose, mouth, hair colour
    {1, 0, 2, 6, 6, 2, 1, 22},   {6, 9, 1, 1, 1, 3, 4, 4},  {0, 3, 1, 5, 2, 5, 3, 19},
    {10, 13, 1, 4, 3, 4, 5, 20}, {7, 13, 2, 3, 3, 1, 2, 1}, {3, 9, 5, 6, 4, 6, 6, 8},
    {5, 14, 3, 2, 2, 5, 2, 17},  {6, 0, 5, 2, 3, 3, 3, 16}, {3, 10, 7, 6, 2, 3, 6, 9},
};

}  // namespace

void GameGlobalData::Init() {
  PavoGlobalData::Init();
  std::vector<GameRoleDB>& basic = roleState_->roleBaiscDB();
  if (basic.empty())
    basic = {Look(GameRoleID::Companion, "Ava", 0, 0, 1, 1, 5, 1, 0, 1),
             Look(GameRoleID::Pavo, "Mia", 6, 5, 4, 7, 5, 3, 1, 1)};
}

void GameGlobalData::ClearRvRelease() {
  itemLocks_->ClearRVUnlockFlags();
  dressState_->ClearTempUnlockFlags();
  PavoGlobalData::ClearRvRelease();
}

// ---------------------------------------------------------------- people

std::string GameGlobalData::GetRoleConfigID(GameRoleID role) {
  constexpr const char* ids[] = {"pavo", "TempRole", "Model"};
  return ids[static_cast<std::size_t>(role)];
}

const GameRoleDB& GameGlobalData::roleBasicInfos(GameRoleID role) const {
  static const GameRoleDB none;
  const auto& basic = roleState_->roleBaiscDB();
  const auto found = std::ranges::find(basic, role, &GameRoleDB::roleID);
  return found == basic.end() ? none : *found;
}

GameRoleDB& GameGlobalData::roleInfos(GameRoleID role) {
  auto& saved = roleState_->roleDB();
  const auto found = std::ranges::find(saved, role, &GameRoleDB::roleID);
  if (found != saved.end()) return *found;
  saved.push_back(roleBasicInfos(role));
  saved.back().roleID = role;
  SaveRoleInfos();
  return saved.back();
}

const GameRoleDB& GameGlobalData::ResetRoleInfos(GameRoleID role) {
  return roleInfos(role) = roleBasicInfos(role);
}

GameRoleDB GameGlobalData::GetInitRoleDB() {
  const GameRoleDB someone;
  return Look(someone.roleID, someone.name, 6, 5, 4, 7, 5, 3, 1, 1);
}

std::vector<std::string> GameGlobalData::GetInitRoleDress() {
  return {"hair_007_001", "top_006_002", "bottom_002_004", "shoes_009_001"};
}

GameRoleDB GameGlobalData::GetModelDB(int index) const {
  const auto& [eyeball, eyebrow, skin, face, eye, nose, mouth, hair] = modelLooks[index];
  const auto& names = modelNames_->Rows();  // in the order of the looks
  const auto at = static_cast<std::size_t>(index);
  GameRoleDB model = Look(GameRoleID::Model, at < names.size() ? names[at].m_name : "", eyeball, eyebrow, skin, face,
                          eye, nose, mouth, hair);
  engine::Random taste(static_cast<std::uint32_t>(index));  // always hers
  model.makeup = RandomMakeup(taste);
  return model;
}

}  // namespace game
