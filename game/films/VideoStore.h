// Which films there are of the player's shows. Each is made of the photos in her album, and goes when they go.
#pragma once

#include "framework/data/Models.h"
#include "game/foundation/GameRecord.h"

namespace game {

struct CommonVideoData {
  int sceneID = 0;
  std::string videoName;
  std::string dataTime;
  std::string screenShotPath;  // the first of its photos, by name
  bool isNew = true;
  int likesNum = 0;
  FIELDS(CommonVideoData, sceneID, videoName, dataTime, screenShotPath, isNew, likesNum)
};

struct CommonVideoStateData {
  static constexpr std::string_view GetStateName() { return "CommonVideoState"; }
  std::string ToLogString() const { return fmt::format("[CommonVideoStateData Num: {}]", recordVideoList.size()); }
  std::vector<std::string> recordVideoList;  // each the JSON of one
  FIELDS(CommonVideoStateData, recordVideoList)
};

// Notes about films, by key and kind.
struct GameRankVideoData {
  static constexpr std::string_view GetStateName() { return "GameRankVideoState"; }
  engine::OrderedMap<std::string, std::string> stringKeyValueDic;
  engine::OrderedMap<std::string, int> intKeyValueDic;
  engine::OrderedMap<std::string, float> floatKeyValueDic;
  engine::OrderedMap<std::string, bool> boolKeyValueDic;
  FIELDS(GameRankVideoData, stringKeyValueDic, intKeyValueDic, floatKeyValueDic, boolKeyValueDic)
};

class GameRankVideoStateModel : public framework::StateModel<GameRankVideoData> {
 public:
  void SetData(const std::string& key, std::string value) { Set(_data.stringKeyValueDic, key, std::move(value)); }
  void SetData(const std::string& key, int value) { Set(_data.intKeyValueDic, key, value); }
  void SetData(const std::string& key, float value) { Set(_data.floatKeyValueDic, key, value); }
  void SetData(const std::string& key, std::same_as<bool> auto value) { Set(_data.boolKeyValueDic, key, value); }

  // Without such a note: empty, 0 or false.
  std::string GetString(const std::string& key) const { return Get(_data.stringKeyValueDic, key); }
  int GetInt(const std::string& key) const { return Get(_data.intKeyValueDic, key); }
  float GetFloat(const std::string& key) const { return Get(_data.floatKeyValueDic, key); }
  bool GetBool(const std::string& key) const { return Get(_data.boolKeyValueDic, key); }
  bool HasKey(const std::string& key) const;  // of any kind

 private:
  template <class T>
  void Set(engine::OrderedMap<std::string, T>& notes, const std::string& key, T value) {
    notes[key] = std::move(value);
    Save();
  }
  template <class T>
  static T Get(const engine::OrderedMap<std::string, T>& notes, const std::string& key) {
    const T* note = notes.Find(key);
    return note ? *note : T();
  }
};

class CommonVideoStateModel : public framework::StateModel<CommonVideoStateData> {
 public:
  // The newest first, with the album whose photos it shows.
  struct Film {
    CommonVideoData data;
    GameRolePhoto album;
  };
  std::vector<Film> Films() const;
  bool AddFilmOfLastShow();  // false when it has no photos, or one already
  void RemoveVideo(const std::string& videoName);
  void MarkAsSeen(const std::string& videoName);

 private:
  void Change(const std::string& videoName, const std::function<void(std::size_t index, CommonVideoData&)>& change);

  Inject<GameRecordStateModel> record_;
  Inject<engine::WallClock> clock_;
};

}  // namespace game
