// A fashion show as the player's record keeps it: what it asks for, and what the player has done for it so far.
#pragma once

#include "engine/data/OrderedMap.h"
#include "game/foundation/Looks.h"
#include "studio/core/GlobalData.h"

namespace game {

// A model for hire, with all that she wears.
struct CharacterModelsData {
  GameRoleDB m_roleDB;  // she goes by its name
  std::vector<std::string> m_dressID;
  int m_hireCost = 0, m_score = 0;
  FIELDS(CharacterModelsData, m_roleDB, m_dressID, m_hireCost, m_score)

  // Puts a garment on in place of others of its kind, or takes it off again.
  void AddNewDress(const std::string& dressID);
  int GetNewDressCount() const;  // rented ones: not her own suit, her hair or a design of the player's
};

// What is in fashion at a show. The designer reports what the player does to the garment in question; all of it counts
// only while that garment is being designed for a show.
struct FashionTrendyData {
  std::string m_dressID;
  int m_fabricId = 0;
  std::string m_decorationID, m_patternID, m_stickerID, m_cityName;
  CharacterModelsData m_modelRoleDB;
  bool m_isFrabicComplete = false, m_isDressComplete = false, m_isDecotrationComplete = false;
  bool m_isPatternComplete = false, m_isStickerComplete = false, m_isRoleComplete = false;
  FIELDS(FashionTrendyData, m_dressID, m_fabricId, m_decorationID, m_patternID, m_stickerID, m_cityName, m_modelRoleDB,
         m_isFrabicComplete, m_isDressComplete, m_isDecotrationComplete, m_isPatternComplete, m_isStickerComplete,
         m_isRoleComplete)

  using Design = studio::PavoGlobalData;
  bool CheckCurrentIsTrendyDress(const Design& now) const { return now.m_curDesignFashionID == m_dressID; }
  bool CheckCanSetComplete(const Design& now) const {
    return now.m_isFashionShowEnter && CheckCurrentIsTrendyDress(now);
  }

  void SetFrabicComplete(const Design& now, int id) { Mark(m_isFrabicComplete, now, id == m_fabricId); }
  void SetDressComplete(const Design& now, const std::string& id) { Mark(m_isDressComplete, now, id == m_dressID); }
  void SetDecorationComplete(const Design& now, const std::string& id) {
    Mark(m_isDecotrationComplete, now, id == m_decorationID);
  }
  void SetPatternComplete(const Design& now, const std::string& id) {
    Mark(m_isPatternComplete, now, id == m_patternID);
  }
  void SetStickerComplete(const Design& now, const std::string& id) {
    Mark(m_isStickerComplete, now, id == m_stickerID);
  }
  void SetRoleComplete(const Design& now, const CharacterModelsData& hired) {
    Mark(m_isRoleComplete, now, hired.m_roleDB.name == m_modelRoleDB.m_roleDB.name);
  }
  void RemovePatternComplete(const Design& now, const std::string& id) {
    if (CheckCanSetComplete(now) && id == m_patternID) m_isPatternComplete = false;
  }
  void RemoveStickerComplete(const Design& now, const std::string& id) {
    if (CheckCanSetComplete(now) && id == m_stickerID) m_isStickerComplete = false;
  }

  // Whether an item gets the mark of fashion in the designer's lists.
  bool IsTrendyFabric(const Design& now, int id) const { return CheckCurrentIsTrendyDress(now) && id == m_fabricId; }
  bool IsTrendyDecoration(const Design& now, const std::string& id) const {
    return CheckCurrentIsTrendyDress(now) && id == m_decorationID;
  }
  bool IsTrendySticker(const Design& now, const std::string& id) const {
    return CheckCurrentIsTrendyDress(now) && id == m_stickerID;
  }
  bool IsTrendyPattern(const Design& now, const std::string& id) const {
    return CheckCurrentIsTrendyDress(now) && id == m_patternID;
  }

 private:
  void Mark(bool& done, const Design& now, bool isTrendy) const {  // once done it stays
    if (CheckCanSetComplete(now)) done |= isTrendy;
  }
};

// The fabric and colour of a finished design.
struct FashionInfo {
  std::string m_fashionID;  // of the saved design
  int m_materialID = 0, m_colorID = 0;
  FIELDS(FashionInfo, m_fashionID, m_materialID, m_colorID)
};

struct FashionShowData {
  int m_fashionID = 0;          // of this show alone
  int m_fashionShowNumber = 0;  // its row in the table of shows
  std::string m_fashionShowCityName;
  int m_fashionShowNodeIndex = 0;  // the city's button on the map of the world
  std::string m_fashionShowCityEnName;
  int m_level = 0;                                                     // locked for players below
  int m_customFashionCount = 0;                                        // designs it asks for
  engine::OrderedMap<std::string, std::string> m_fashionIndexToIDDic;  // "0", "1" ... to the saved design
  std::vector<FashionInfo> m_fashionInfoDic;
  std::vector<std::string> m_diyList;           // the garments it asks for; the bonus comes last
  int m_setCurSelectIndex = 0;                  // the one being designed
  std::string m_fashionShowName, m_showPrefix;  // text keys; the name has a place for the city
  engine::Json m_designNeeded, m_bonusText;     // nobody sets these, nor the others without a word: they are kept
  float m_registerCost = 0;
  bool m_fashionShowIsAvailable = false;
  FashionTrendyData m_trendyData;
  engine::Json m_diyTypes;
  int m_bonusType = 0;
  engine::Json m_saveAction;
  int m_bousCount = 0;
  bool m_hasBonus = false;
  std::string m_bonusDressID;
  engine::OrderedMap<std::string, CharacterModelsData> m_characterModelDataDic;  // saved design to who wears it
  std::vector<CharacterModelsData> m_characterModelDataPool;                     // who can be hired
  bool m_isLock = false;                                                         // shown ahead of its time
  bool m_isShowing = false;                                                      // paid for and under way
  bool m_firstEnter = true;
  int m_audience = 0;
  std::vector<std::string> m_rendDressIds;                                     // rented garments
  engine::OrderedMap<std::string, std::vector<std::string>> m_purchesItemIDs;  // garment to what was bought for it
  FIELDS(FashionShowData, m_fashionID, m_fashionShowNumber, m_fashionShowCityName, m_fashionShowNodeIndex,
         m_fashionShowCityEnName, m_level, m_customFashionCount, m_fashionIndexToIDDic, m_fashionInfoDic, m_diyList,
         m_setCurSelectIndex, m_fashionShowName, m_showPrefix, m_designNeeded, m_bonusText, m_registerCost,
         m_fashionShowIsAvailable, m_trendyData, m_diyTypes, m_bonusType, m_saveAction, m_bousCount, m_hasBonus,
         m_bonusDressID, m_characterModelDataDic, m_characterModelDataPool, m_isLock, m_isShowing, m_firstEnter,
         m_audience, m_rendDressIds, m_purchesItemIDs)

  int Cost() const { return static_cast<int>(m_registerCost); }  // that she is shown and pays, however tables change

  // A finished design takes the place of an earlier one for the same garment.
  void AddCustomFashionID(const std::string& designID, int fabric, int color);
  std::string GetCustomFashionID(int index) const;  // empty: not designed yet
  bool IsCustomFashionComplete() const;

  // Nobody is hired twice.
  void SetCharacterModelData(const std::string& designID, const CharacterModelsData& model);
  bool IsHiredModel(const CharacterModelsData& model) const;
  bool IsHiredModel(const std::string& designID) const { return m_characterModelDataDic.Has(designID); }
  void ClearCharacterModelData() { m_characterModelDataDic.Clear(); }
  void SetFtueModelDress(engine::Random& random);  // hires by chance
};

}  // namespace game
