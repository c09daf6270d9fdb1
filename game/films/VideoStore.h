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

// Notes about films.
struct GameRankVideoData : SmallValues {
  static constexpr std::string_view GetStateName() { return "GameRankVideoState"; }
  FIELDS(GameRankVideoData, stringKeyValueDic, intKeyValueDic, floatKeyValueDic, boolKeyValueDic)
};
using GameRankVideoStateModel = SmallValueModel<GameRankVideoData>;

class CommonVideoStateModel : public framework::StateModel<CommonVideoStateData> {
 public:
  // The newest first, with the album whose photos it shows.
  struct Film {
    CommonVideoData data;
    GameRolePhoto album;
  };
  std::vector<Film> Films() const;
  bool AddFilmOfLastShow();  // false when it has no photos, or one already
  void RemoveVideo(const std::string& videoName) { RemoveVideoByIndex(IndexOf(videoName)); }
  void MarkAsSeen(const std::string& videoName);

  // As they are stored: each the JSON of one, the oldest first. A place that there is not changes nothing.
  bool AddVideoByString(std::string json);
  void SetVideoByIndex(std::size_t index, std::string json);
  void RemoveVideoByIndex(std::size_t index);

 private:
  std::size_t IndexOf(const std::string& videoName) const;

  Inject<GameRecordStateModel> record_;
  Inject<engine::WallClock> clock_;
};

}  // namespace game
