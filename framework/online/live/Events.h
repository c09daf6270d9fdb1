// Competitions that run for a while. The game server says which there are; who takes part has a row of her own in each.
// Times are in UTC.
#pragma once

#include "engine/device/Clock.h"
#include "framework/data/Elements.h"
#include "framework/data/Models.h"

namespace framework {

struct EventPrizeData {
  GameElementData prize{.type = GameElementType::Item};
  int value = 0;  // the rank, or the score, for which it is given
  FIELDS(EventPrizeData, prize, value)
};

struct EventConfigData {
  static constexpr std::string_view GetTableName() { return "event_config"; }
  const std::string& GetId() const { return id; }

  std::string id, name, description, objectiveId;
  engine::DateTime startTime, endTime;
  std::vector<std::string> levels, affinityItems;  // ids
  std::vector<EventPrizeData> rankPrizes, progressionPrizes;
  std::vector<AssetData> assets;  // the banner first, then the picture of the prize
  std::vector<GenericPropertyData> properties;
  std::vector<GameElementData> restrictions;  // who may take part
  FIELDS(EventConfigData, id, name, description, objectiveId, startTime, endTime, levels, affinityItems, rankPrizes,
         progressionPrizes, assets, properties, restrictions)
};

class EventConfigModel : public ConfigModel<EventConfigData> {
 public:
  bool EventExists(std::string_view id) const { return FindById(_configs, id); }
  const std::string& GetName(std::string_view id) const { return Find(id).name; }
  const std::string& GetDescription(std::string_view id) const { return Find(id).description; }
  const std::vector<std::string>& GetLevels(std::string_view id) const { return Find(id).levels; }
  const std::vector<std::string>& GetAffinityItems(std::string_view id) const { return Find(id).affinityItems; }
  const std::vector<AssetData>& GetAssets(std::string_view id) const { return Find(id).assets; }
  const std::vector<GenericPropertyData>& GetProperties(std::string_view id) const { return Find(id).properties; }
  const std::vector<GameElementData>& GetRestrictions(std::string_view id) const { return Find(id).restrictions; }
  engine::DateTime GetEventEndDate(std::string_view id) const { return Find(id).endTime; }
  std::vector<EventPrizeData> GetProgressionPrizes(std::string_view eventId) const;  // the highest score first
  std::vector<EventPrizeData> GetRankPrizes(std::string_view eventId) const;         // the best rank first
};

struct EventStateData {
  static constexpr std::string_view GetTableName() { return "event_state"; }
  const std::string& GetId() const { return id; }

  std::string id;  // of the event
  int score = 0, progressionIndex = 0;
  std::string playerName;
  int bucket = 0;  // the group of players that she competes with
  bool isConcluded = false;
  FIELDS(EventStateData, id, score, progressionIndex, playerName, bucket, isConcluded)
};

struct EventConcludedSignal : engine::Signal<const std::string& /*event*/> {};

class EventStateModel : public SharedStateModel<EventStateData> {
 public:
  std::optional<EventStateData> GetEvent(std::string_view eventId) const { return GetSharedStateItem(eventId); }
  std::vector<EventStateData> GetUnConcludedEvents() const;
  bool IsConcluded(std::string_view eventId) const;  // also when she never took part
  int GetEventScore(std::string_view eventId) const;
  int GetPlayerBucket(std::string_view eventId) const;
  bool SetConcluded(const std::string& eventId);  // true once
  bool SaveEvent(const EventStateData& row) { return Save(row); }

 private:
  Inject<EventConcludedSignal> eventConcludedSignal_;
};

}  // namespace framework
