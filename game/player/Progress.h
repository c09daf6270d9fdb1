// Stars as progress: a bar that fills, and which scenes have given their star already.
#pragma once

#include "engine/draw/Camera.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/foundation/GameRecord.h"

namespace game {

struct GenerateStarSingal : engine::Signal<int /*stars*/, int /*value of all*/> {};
struct GoldFlyToScoreBarFinishSignal : engine::Signal<int> {};  // with the value of a star that arrived
struct GoldScoreBarResetSignal : engine::Signal<> {};
struct FinishedStarCompleteSignal : engine::Signal<> {};  // that bar is full
struct EndSceneSignal : engine::Signal<> {};
struct ProgressBarSignal : engine::Signal<int> {};  // the percentage that a bar has reached

class ProgressData {
 public:
  int originStar = -1;

  const std::vector<studio::PavoSceneID>& SceneFinishStar() const { return mStarSceneIDs; }
  void AddSceneFinishStar(studio::PavoSceneID scene) {
    if (!std::ranges::count(mStarSceneIDs, scene)) mStarSceneIDs.push_back(scene);
  }
  void CleanSceneFinishStar() { mStarSceneIDs.clear(); }

 private:
  std::vector<studio::PavoSceneID> mStarSceneIDs;
};

class ProgressBarControl : public framework::GameView {
 public:
  Ref<engine::Picture> ProgressImage;
  Ref<engine::Text> progressNum;
  Ref<SceneObject> fullEffect;      // there at 100 percent
  Ref<engine::Camera> modelCamera;  // that films what the bar follows
  glm::vec3 offerset{0};
  FIELDS(ProgressBarControl, ProgressImage, progressNum, fullEffect, modelCamera, offerset)

  int progressPrecent() const { return mprecent; }
  int GetProressPrecent() const;  // of the stars in the player's record
  void UpdateProgeress() { setProgressPrecent(GetProressPrecent()); }
  void setProgressPrecent(int percent);
  void setProgressPrecent(int cur, int max);
  void updateStatus(int cur, int max);  // at once
  void ShowFullAnim(bool show);
  void Follow(SceneObject& object);  // on the screen; the bar goes higher above it as it comes nearer

 protected:
  void OnStart() override;
  void OnLateUpdate(float seconds) override;

 private:
  void updateImage(float share);
  void Write(int cur, int max) { progressNum->text = fmt::format("{}/{}", cur, max); }
  Routine FillTo(int percent);
  float DistanceTo(const SceneObject& object) const;

  Inject<ProgressBarSignal> progressBarSignal;
  Inject<GameRecordStateModel> recordStateModel;
  Ref<SceneObject> flowTransform;
  float distance = 0;  // when it began to follow
  int mprecent = 0;
};

}  // namespace game
