// What the whole game shares: where the player is, and how much he has played.
#pragma once

#include "framework/data/Models.h"
#include "studio/Fwd.h"

namespace studio {

enum class PavoSceneID {
  None,
  CoverPage,
  Map,
  Shaping,
  MakeUp,
  DressUp,
  DIY_Top,
  DIY_Dress,
  DIY_Bottom,
  DIY_Skirt,
  DIY_Jacket,
  FashionShowPrepartion,
  TShow,
  ShowPreparation,
  Intro,
  FTUEStage1,
};
ENUM_NAMES(PavoSceneID, None, CoverPage, Map, Shaping, MakeUp, DressUp, DIY_Top, DIY_Dress, DIY_Bottom, DIY_Skirt,
           DIY_Jacket, FashionShowPrepartion, TShow, ShowPreparation, Intro, FTUEStage1)

enum class DIYSceneType { None, Top, Bottom, Dress, Jacket, Skirt, MaxType };
ENUM_NAMES(DIYSceneType, None, Top, Bottom, Dress, Jacket, Skirt, MaxType)

// Groups of players who are shown different things, to see what they like better.
enum class GPType { None, Test_A, Test_B };
ENUM_NAMES(GPType, None, Test_A, Test_B)

struct PavoGlobalRecordData {
  static constexpr std::string_view GetStateName() { return "PavoRecordState"; }

  int mGameDuration = 0;   // minutes
  int mSessionNumber = 0;  // runs of the game
  bool mFirstTimeFlowOver = false;
  int mFunnelSceneCount = 0;
  GPType curLocalGpType = GPType::None, curGpType = GPType::None;
  std::string SaveStr;  // the free store, as JSON
  FIELDS(PavoGlobalRecordData, mGameDuration, mSessionNumber, mFirstTimeFlowOver, mFunnelSceneCount, curLocalGpType,
         curGpType, SaveStr)
};

// Every change is saved at once.
class PavoGlobalRecordModel : public framework::StateModel<PavoGlobalRecordData> {
 public:
  int GameDuration() const { return _data.mGameDuration; }
  void SetGameDuration(int minutes) { Store(_data.mGameDuration, minutes); }
  int SessionNumber() const { return _data.mSessionNumber; }
  void SetSessionNumber(int number) { Store(_data.mSessionNumber, number); }
  bool FirstTimeFlowOver() const { return _data.mFirstTimeFlowOver; }
  void SetFirstTimeFlowOver(bool over) { Store(_data.mFirstTimeFlowOver, over); }
  int FunnelSceneCount() const { return _data.mFunnelSceneCount; }
  void SetFunnelSceneCount(int count) { Store(_data.mFunnelSceneCount, count); }
  GPType CurGPType() const { return _data.curGpType; }
  void SetCurGPType(GPType type) { Store(_data.curGpType, type); }
  GPType CurLocalGPType() const { return _data.curLocalGpType; }
  void SetCurLocalGPType(GPType type) { Store(_data.curLocalGpType, type); }

  // A free store for small values: bool, int, float or text. What is absent or of another kind is false, 0 or empty,
  // but GetString writes out any value.
  const Json& JsData();
  template <class T>
  void SetData(std::string_view key, T value) {
    JsData();
    m_JsData->Set(key, Json(value));
    StateSave();
  }
  bool GetBool(std::string_view key) { return JsData()[key].AsBool(); }
  int GetInt(std::string_view key) { return engine::FromJson<int>(JsData()[key]); }
  float GetFloat(std::string_view key) { return static_cast<float>(JsData()[key].AsNumber()); }
  std::string GetString(std::string_view key);
  bool HasKey(std::string_view key) { return JsData().Find(key) != nullptr; }
  void StateSave();

 private:
  void PerformAfterSync() override { m_JsData.reset(); }  // or the next SetData would undo what the server sent

  std::optional<Json> m_JsData;  // read on first use
};

// Counts a minute for each that passes in game time, for as long as its owner lives.
Routine RecodeGameDuration(std::shared_ptr<PavoGlobalRecordModel> record);

class PavoGlobalData {
 public:
  virtual ~PavoGlobalData() = default;
  void PostConstruct() { Init(); }
  virtual void Init() { curSceneId_ = frontSceneId_ = PavoSceneID::None; }

  // Whether an ad may come between two scenes: not on the way from the cover.
  virtual bool CanShowInterstitialBetweenScene(PavoSceneID prevSceneId, PavoSceneID nextSceneId) const {
    return prevSceneId != PavoSceneID::CoverPage;
  }
  virtual void ClearRvRelease() {}  // what a watched video had unlocked for a while is locked again

  PavoSceneID CurSceneID() const { return curSceneId_; }
  PavoSceneID FrontSceneID() const { return frontSceneId_; }  // the one before
  void SetCurSceneID(PavoSceneID id) { frontSceneId_ = std::exchange(curSceneId_, id); }

  PavoSceneID EnterSceneID = PavoSceneID::None;  // where the last switch of scenes leads
  bool m_GamePlayIsStarted = false;              // from then on popups of the publisher may come

  // The garment that is being designed, set by whoever opens a design scene.
  bool m_isFashionShowEnter = false;
  DIYSceneType m_diySceneType = DIYSceneType::None;
  PavoSceneID m_pavoSceneID = PavoSceneID::None;
  std::string m_curDesignFashionID;
  int m_fashionShowNo = 0;

 protected:
  Inject<PavoGlobalRecordModel> globalRecordModel;

 private:
  PavoSceneID curSceneId_ = PavoSceneID::None, frontSceneId_ = PavoSceneID::None;
};

}  // namespace studio
