#include "framework/online/live/Events.h"

namespace framework {
namespace {

template <class Order>
std::vector<EventPrizeData> Sorted(std::vector<EventPrizeData> prizes, Order order) {
  std::ranges::sort(prizes, order, &EventPrizeData::value);
  return prizes;
}

}  // namespace

std::vector<EventPrizeData> EventConfigModel::GetProgressionPrizes(std::string_view eventId) const {
  return Sorted(Find(eventId).progressionPrizes, std::ranges::greater());
}

std::vector<EventPrizeData> EventConfigModel::GetRankPrizes(std::string_view eventId) const {
  return Sorted(Find(eventId).rankPrizes, std::ranges::less());
}

std::vector<EventStateData> EventStateModel::GetUnConcludedEvents() const {
  auto rows = _sharedStateItems;
  std::erase_if(rows, &EventStateData::isConcluded);
  return rows;
}

bool EventStateModel::IsConcluded(std::string_view eventId) const {
  const auto row = GetEvent(eventId);
  return !row || row->isConcluded;
}

int EventStateModel::GetEventScore(std::string_view eventId) const {
  return GetEvent(eventId).value_or(EventStateData()).score;
}

int EventStateModel::GetPlayerBucket(std::string_view eventId) const {
  return GetEvent(eventId).value_or(EventStateData()).bucket;
}

bool EventStateModel::SetConcluded(const std::string& eventId) {
  auto row = GetEvent(eventId);
  if (!row) return engine::Error("EventStateModel: Cannot find an event with the specified id : {}", eventId), false;
  if (row->isConcluded) return engine::Error("EventStateModel: Event is already concluded : {}", eventId), false;
  row->isConcluded = true;
  if (!SaveEvent(*row)) return false;
  (*eventConcludedSignal_)(eventId);  // prizes are given afterwards, whatever a view does
  return true;
}

}  // namespace framework
