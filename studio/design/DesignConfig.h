// What can be designed, and with what: the garments of each design scene, their models and where they are cut, and the
// patterns, stickers, ornaments and paints. Each file of resources/diy/config is read when somebody first asks for it.
#pragma once

#include <map>

#include "engine/data/Record.h"
#include "framework/kernel/GameApplication.h"
#include "studio/core/GlobalData.h"

namespace studio {

enum class DIYStepType {
  None = 0,
  Style = 2,
  Cut = 3,
  Pattern = 4,
  Paint = 5,
  Decoration = 6,
  Sticker = 8,
  Custom = 9,
  Frabic = 10,
};
ENUM_NAMES(DIYStepType, None, Style, Cut, Pattern, Paint, Decoration, Sticker, Custom, Frabic)

// The plain garment that is cut, and the finished one that is decorated.
enum class DIYTargetItemType { None = 0, Rough = 2, Final = 3 };
ENUM_NAMES(DIYTargetItemType, None, Rough, Final)

struct DIYStepBaesData {
  std::string Id;
  std::string FuzzyId;  // of a group, for requests that want any of it
  int LockType = 0;
  FIELDS(DIYStepBaesData, Id, FuzzyId, LockType)
};

struct DIYMeshCutPartData {
  std::vector<int> VertexIndexes;
  FIELDS(DIYMeshCutPartData, VertexIndexes)
};
struct DIYMeshCutData {
  std::string RendererName;
  float CutOffsetDistance = 0;  // by which cut cloth gives way, in metres
  float MatchExtend = 0;        // how far from a line's end a finger may begin, as a share of the screen's height
  glm::vec3 MoveOutOffset{0};   // where the piece goes that was cut off
  float CutOverRatio = 0.9f;    // how much of a line is enough
  std::vector<DIYMeshCutPartData> PartDatas;  // none: the lines that the mesh has itself
  FIELDS(DIYMeshCutData, RendererName, CutOffsetDistance, MatchExtend, MoveOutOffset, CutOverRatio, PartDatas)
};

struct DIYItemDressData {
  DIYTargetItemType ItemType = DIYTargetItemType::None;
  std::string DressId;  // "diy_top_001_final"
  glm::vec2 EdgeXRatio{0}, EdgeYRatio{0};
  std::string ExtendDressID;  // a model that comes with it
  FIELDS(DIYItemDressData, ItemType, DressId, EdgeXRatio, EdgeYRatio, ExtendDressID)
};

struct DIYItemData : DIYStepBaesData {
  std::string CategoryName;
  engine::OrderedMap<std::string, DIYMeshCutData> CutDatas;  // by the name of the renderer
  std::vector<DIYItemDressData> DressDatas;
  std::vector<std::string> CutAlignTargetNames;
  FIELDS_AFTER(DIYStepBaesData, DIYItemData, CategoryName, CutDatas, DressDatas, CutAlignTargetNames)

  const DIYItemDressData* GetDressData(DIYTargetItemType type) const;
};

struct DIYSceneConfigData {
  DIYSceneType SceneType = DIYSceneType::None;
  engine::OrderedMap<std::string, DIYItemData> ItemDatas;
  FIELDS(DIYSceneConfigData, SceneType, ItemDatas)

  const DIYItemData* GetItemData(const std::string& itemId) const { return ItemDatas.Find(itemId); }
};

// ---------------------------------------------------------------- what garments are decorated with

// Patterns and stickers, also those that players made.
struct DIYPatternData : DIYStepBaesData {
  std::string SpriteAssetPath, IconAssetPath;
  bool IsCustomized = false;  // both are files of the player's
  float Scale = 1;
  int TileCount = 1;  // to each side
  FIELDS_AFTER(DIYStepBaesData, DIYPatternData, SpriteAssetPath, IconAssetPath, IsCustomized, Scale, TileCount)
};
struct DIYPaintData : DIYStepBaesData {
  engine::Color BrushColor;
  std::string IconAssetPath;
  FIELDS_AFTER(DIYStepBaesData, DIYPaintData, BrushColor, IconAssetPath)
};
struct DIYDecorationData : DIYStepBaesData {
  std::string IconAssetPath, ItemAssetPath;
  glm::vec2 ScaleRange{1};
  FIELDS_AFTER(DIYStepBaesData, DIYDecorationData, IconAssetPath, ItemAssetPath, ScaleRange)
};

template <class T>
struct DIYStepBaseConfigData {
  std::vector<T> ItemDatas;
  FIELDS(DIYStepBaseConfigData, ItemDatas)

  const T* GetItemData(const std::string& id) const {
    const auto found = std::ranges::find(ItemDatas, id, &T::Id);
    return found == ItemDatas.end() ? nullptr : &*found;
  }
};
using DIYPatternConfigData = DIYStepBaseConfigData<DIYPatternData>;
using DIYPaintConfigData = DIYStepBaseConfigData<DIYPaintData>;
using DIYDecorationConfigData = DIYStepBaseConfigData<DIYDecorationData>;
struct DIYCutConfigData {
  std::vector<std::string> FinishEffectAssetPaths;
  FIELDS(DIYCutConfigData, FinishEffectAssetPaths)
};

// ---------------------------------------------------------------- all of it

struct DIYConfigPaths {
  engine::OrderedMap<DIYSceneType, std::string> SceneConfigAssetPaths;
  engine::OrderedMap<DIYStepType, std::string> StepConfigAssetPaths;
  std::string BackgroundConfigAssetPath;
  FIELDS(DIYConfigPaths, SceneConfigAssetPaths, StepConfigAssetPaths, BackgroundConfigAssetPath)
};

// What is missing or broken reads as empty, with a line in the log.
class DIYConfigData {
 public:
  static constexpr const char* CONFIG_ASSET_PATH = "diy/config/diy_config_data";
  static constexpr const char* DRAWING_BOARD_ASSET_PATH = "diy/drawing_board_popup";
  void PostConstruct();

  DIYSceneType CurrSceneType = DIYSceneType::None;  // what is being designed

  const DIYSceneConfigData& GetSceneConfigData(DIYSceneType sceneType);
  const DIYSceneConfigData& CurrSceneConfigData() { return GetSceneConfigData(CurrSceneType); }
  const DIYCutConfigData& CutConfigData() { return Step<DIYCutConfigData>(DIYStepType::Cut); }
  const DIYPatternConfigData& PatternConfigData() { return Step<DIYPatternConfigData>(DIYStepType::Pattern); }
  const DIYPatternConfigData& StickerConfigData() { return Step<DIYPatternConfigData>(DIYStepType::Sticker); }
  const DIYPatternConfigData& PatternCustomConfigData() { return Step<DIYPatternConfigData>(DIYStepType::Custom); }
  const DIYPaintConfigData& PaintConfigData() { return Step<DIYPaintConfigData>(DIYStepType::Paint); }
  const DIYDecorationConfigData& DecorationConfigData() {
    return Step<DIYDecorationConfigData>(DIYStepType::Decoration);
  }
  std::string BackgroundOf(DIYStepType stepType);  // path of a texture, if that step has one

 private:
  template <class Record>
  const Record& Read(const std::string* path) {
    static const Record none;
    if (!path) return none;
    const auto [at, isNew] = read_.try_emplace(*path, nullptr);
    if (isNew) {
      auto record = std::make_shared<Record>();
      Fill(record.get(), engine::typeOf<Record>, *path);
      at->second = std::move(record);
    }
    return *std::static_pointer_cast<Record>(at->second);
  }
  template <class Record>
  const Record& Step(DIYStepType type) {
    return Read<Record>(paths_.StepConfigAssetPaths.Find(type));
  }
  void Fill(void* record, const engine::Type& type, const std::string& path) const;

  Inject<framework::GameApplication> kernel_;
  DIYConfigPaths paths_;
  std::map<std::string, std::shared_ptr<void>> read_;  // by path; each is read once
  std::optional<std::map<DIYStepType, std::string>> backgrounds_;
};

// Which kind a garment is tells its id: "top_001", "diy_top_001_final".
DIYSceneType GetDIYSceneTypeByDressItem(std::string_view dressId);
std::string DesignedItemOf(std::string_view dressId);  // "diy_top_001_final" is made from "top_001"

}  // namespace studio
