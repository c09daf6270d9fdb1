// What the rows of the tables refer to has to be there. A fault names its file and line, as in all other content.
#include "engine/animate/AnimatorController.h"
#include "engine/assets/RecordAsset.h"
#include "engine/draw/Sprite.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "game/tables/ItemTables.h"
#include "game/tables/RewardTables.h"
#include "game/tables/ShowTables.h"
#include "game/tables/Tables.h"
#include "studio/core/ByteReader.h"
#include "studio/design/Fabrics.h"
#include "studio/wardrobe/Catalogue.h"

namespace game {
namespace {

template <class Row>
class Checked {
 public:
  Checked(const engine::Assets& assets, std::vector<std::string>& faults) : faults_(faults) {
    try {
      const auto all = engine::Json::Parse(assets.ReadFile(file_).value_or(""));
      for (const engine::Json& item : (all.IsObject() ? all["m_list"] : all).Items()) {
        engine::Reading reading;
        reading.unknownKeys = true;
        engine::Read(rows.emplace_back(), item, reading);
        lines_.push_back(item.Line());
        for (const auto& [line, what] : reading.problems) Tell(line, what);
      }
    } catch (const engine::Json::Fault& fault) {
      Tell(fault.line, fault.what());
    }
  }

  template <class Value>
  bool Has(Value Row::* field, const std::type_identity_t<Value>& value) const {
    return std::ranges::find(rows, value, field) != rows.end();
  }
  template <class... Value>
  void Expect(const Row& row, bool exists, fmt::format_string<const Value&...> what, const Value&... value) {
    if (!exists) Tell(lines_[static_cast<std::size_t>(&row - rows.data())], fmt::format(what, value...));
  }

  std::vector<Row> rows;

 private:
  void Tell(int line, const std::string& what) { faults_.push_back(fmt::format("{}:{}: {}", file_, line, what)); }

  const std::string file_ = fmt::format("streaming/GLD/{}.json", Row::file);
  std::vector<std::string>& faults_;
  std::vector<int> lines_;
};

std::set<std::string> TextKeys(const engine::Assets& assets) {
  std::set<std::string> keys;
  const std::string table = assets.ReadFile("resources/GameLocalization.csv").value_or("");
  studio::GameByteReader reader(table);
  while (const auto* row = reader.ReadCSV()) keys.insert(row->buffer.front());
  return keys;
}

// Ids of garments and of all that is put on them.
std::set<std::string> DesignIds(const engine::Assets& assets) {
  std::set<std::string> ids;
  for (const std::string& path : assets.List("diy/config", ".json")) {
    const auto config = engine::ReadJsonAsset(assets, "resources/" + path + ".json");
    if (!config) continue;
    const engine::Json& items = (*config)["ItemDatas"];
    for (const auto& [id, garment] : items.Members()) ids.insert(id);
    for (const engine::Json& item : items.Items()) ids.insert(item["Id"].AsText());
  }
  return ids;
}

// Ids of all that can be worn by others than the player, too.
std::set<std::string> GarmentIds(const engine::Assets& assets) {
  std::set<std::string> ids;
  const auto shops = engine::ReadJsonAsset(assets, "resources/asset_config/role_dress/common.json");
  if (!shops) return ids;
  for (const engine::Json& shop : (*shops)["sceneHolders"].Items())
    for (const engine::Json& offer : shop["itemHolders"].Items()) ids.insert(offer["id"].AsText());
  return ids;
}

// What scenes show with each kind of thing to wear, and how the heroine and the models greet it.
void CheckKinds(engine::Assets& assets, const std::set<std::string>& texts, std::vector<std::string>& faults) {
  const studio::PavoAssetConfigHolder wardrobe(assets);
  const auto expect = [&](const std::string& row, bool exists, const char* what, const std::string& name) {
    if (!exists && !name.empty())
      faults.push_back(fmt::format("content/cast/categories.json: {}: no {} {}", row, what, name));
  };
  for (const auto& [id, category] : wardrobe.CategoryHolderDic) {
    expect(id, texts.contains(category.title), "text", category.title);
    expect(id, assets.IsKnown<engine::Sprite>(category.icon), "picture", category.icon);
    for (const studio::DressKind& kind : category.kinds) {
      expect(kind.id, assets.IsKnown<engine::Template>(kind.effect), "effect", kind.effect);
      for (const char* animator : {"dress_player_animator", "ModelDressAnimator"})
        if (const auto moves = assets.Find<engine::AnimatorController>(animator))
          expect(kind.id, moves->states.Has(kind.greeting), animator, kind.greeting);
    }
  }
}

}  // namespace

void CheckTables(World& world, std::vector<std::string>& faults) {
  const engine::Assets& assets = *world.assets;
  const std::set<std::string> texts = TextKeys(assets);
  std::set<std::string> designs = DesignIds(assets);
  CheckKinds(*world.assets, texts, faults);
  Checked<studio::DIYFrabicData> fabrics(assets, faults);
  for (const auto& fabric : fabrics.rows) designs.insert(studio::DIYFrabicConfig::GetFrabicByIndex(fabric.m_index));

  Checked<GLD_City> cities(assets, faults);
  for (const auto& city : cities.rows) cities.Expect(city, texts.contains(city.m_city), "no text {}", city.m_city);

  Checked<GLD_DressToMakerIDData> makers(assets, faults);
  for (const auto& maker : makers.rows)
    makers.Expect(maker, designs.contains(maker.m_dressID), "no garment {}", maker.m_dressID);

  Checked<GLD_ListOfMakerItem> garments(assets, faults);
  for (const auto& garment : garments.rows) {
    garments.Expect(garment, texts.contains(garment.m_dressID), "no text {}", garment.m_dressID);
    garments.Expect(garment, designs.contains(garment.m_nameOfMaker), "no garment {}", garment.m_nameOfMaker);
  }

  Checked<GLD_ListOfItemData> items(assets, faults);
  for (const auto& item : items.rows) items.Expect(item, designs.contains(item.m_itemID), "no item {}", item.m_itemID);

  Checked<GLD_PlayerLvToCountData> shows(assets, faults);
  for (const auto& show : shows.rows) {
    shows.Expect(show, show.m_cityName.empty() || cities.Has(&GLD_City::m_city, show.m_cityName), "no city {}",
                 show.m_cityName);
    for (const int tier : show.m_tier)
      shows.Expect(show, cities.Has(&GLD_City::m_cityTier, tier), "no city of tier {}", tier);
    for (const int level : show.m_lockedLevel)
      shows.Expect(show, shows.Has(&GLD_PlayerLvToCountData::m_playerLevel, level), "no show of level {}", level);
    for (const GLD_MakerData& maker : show.m_makerDatas)
      shows.Expect(show, makers.Has(&GLD_DressToMakerIDData::m_makerID, maker.m_makerID), "no maker {}",
                   maker.m_makerID);
  }

  Checked<GLD_Levels> levels(assets, faults);
  for (const auto& level : levels.rows)
    levels.Expect(
        level,
        level.m_buildingUnlocked == 0 || makers.Has(&GLD_DressToMakerIDData::m_buildID, level.m_buildingUnlocked),
        "no house {}", level.m_buildingUnlocked);

  Checked<GLD_FashionShowData> named(assets, faults);
  for (const auto& show : named.rows)
    named.Expect(show, show.IsRandomCity() || cities.Has(&GLD_City::m_city, show.m_city), "no city {}", show.m_city);

  Checked<GLD_PlayerLevelModelCountData> hires(assets, faults);
  for (const auto& row : hires.rows)
    hires.Expect(row, levels.Has(&GLD_Levels::m_level, row.m_level), "no level {}", row.m_level);

  Checked<GLD_RankBaseCoin> coins(assets, faults);
  Checked<GLD_RankItem> ranks(assets, faults);
  for (const auto& row : ranks.rows)
    for (const GLD_RankToFactor& factor : row.m_factorList)
      ranks.Expect(row, coins.Has(&GLD_RankBaseCoin::m_index, factor.m_index), "no coins for rank {}", factor.m_index);

  Checked<GLD_AchievementsConfigItemData> goals(assets, faults);
  for (const auto& goal : goals.rows) goals.Expect(goal, goal.event_count > 0, "no goal for achievement {}", goal.type);

  const std::set<std::string> worn = GarmentIds(assets);
  Checked<GLD_FashionRentCostData> rents(assets, faults);
  for (const auto& rent : rents.rows)
    rents.Expect(rent, worn.contains(rent.m_dressID), "no garment {}", rent.m_dressID);

  Checked<GLD_OrderBuyer> buyers(assets, faults);
  for (const auto& buyer : buyers.rows)
    buyers.Expect(buyer, texts.contains(buyer.m_buyer), "no text {}", buyer.m_buyer);

  Checked<GLD_OrderData> orders(assets, faults);
  for (const auto& order : orders.rows)
    for (const int tier : order.m_tier)
      orders.Expect(order, buyers.Has(&GLD_OrderBuyer::m_tier, tier), "no buyer of tier {}", tier);
}

}  // namespace game
