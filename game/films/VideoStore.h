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

class CommonVideoStateModel : public framework::StateModel<CommonVideoStateData> {
 public:
  // The newest first, with the album whose photos it shows.
  struct Film {
    CommonVideoData data;
    const GameRolePhoto* album;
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
