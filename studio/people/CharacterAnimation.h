// How scenes move a person: they ask for one animation or a list, and a source says what she does in between.
//
//   animation.SetAnimatorController("dress_player_animator");
//   animation.SetAnimationData(std::make_shared<PoseCycle>(...));
//   animation.Play("du_tops");
#pragma once

#include <deque>

#include "engine/animate/Animator.h"
#include "engine/object/ComponentTypes.h"
#include "engine/object/SceneObject.h"
#include "studio/core/Audio.h"

namespace studio {

using engine::Clip;

struct PZAnimationData {
  std::string AnimName;    // of its clip
  std::string Audio = {};  // heard from her as it starts
  engine::WrapMode mWrapMode = engine::WrapMode::Once;
  float normalizedTime = 0;     // where it starts, as a share of the clip; a state with a speed below 0 ends at 0
  std::string AssetsPath = {};  // the folder of a clip that her controller lacks
};

class ISceneAnimationData {
 public:
  virtual ~ISceneAnimationData() = default;
  virtual PZAnimationData GetNextAnimData() = 0;  // without a name she stays as she is
};

class PZCharacterAnimation : public framework::GameView {
 public:
  std::string stanceAnimStateName = "play";  // clips that the controller lacks take the place of this one
  FIELDS(PZCharacterAnimation, stanceAnimStateName)

  bool m_AutoSwitchEanble = true;  // what ends is followed by what the source says
  bool m_SoundEnable = true;
  bool m_CrossEnable = false;  // fades from one into the next
  Event<const PZAnimationData&> m_OnPlayAnimation, m_OnFinishAnimation;

  void SetAnimatorController(const std::string& name);
  void SetAnimationData(std::shared_ptr<ISceneAnimationData> source) { m_AniData = std::move(source); }

  // Whatever played or waited before is dropped. While she is inactive nothing plays.
  void Play(const std::string& name) { Play(PZAnimationData{name}); }
  void Play(const PZAnimationData& data) { PlayList({data}); }
  void PlayList(std::vector<PZAnimationData> list);
  void SwitchAnimation();  // to what the source says
  void Stop();             // she stays as she is
  void StopSound() { audio->StopOnTarget(&Object()); }
  // For routines: co_await StartPlay(...) ends with the animation, or with what replaces it.
  engine::Running StartPlay(const PZAnimationData& data);

  float GetAnimatinClipLength(const PZAnimationData& data) const;  // in seconds; 0 for one that she lacks
  engine::Animator& animator() const { return *Object().Find<engine::Animator>(engine::Search::All); }

 private:
  std::shared_ptr<const Clip> FindClip(const PZAnimationData& data) const;
  void Next();
  Routine PlayOne(PZAnimationData data);

  Inject<PavoAudio> audio;
  std::shared_ptr<ISceneAnimationData> m_AniData;
  std::deque<PZAnimationData> m_PlayAnimationList;
  engine::Running playing_;
};

}  // namespace studio
