#include "game/foundation/AudioData.h"

#include "framework/util/Collections.h"

namespace game {
namespace {

using enum PavoAudioID;

constexpr std::pair<PavoAudioID, const char*> sounds[] = {
    {Button_Click_01, "sfx/general_click"},
    {Button_Click_02, "sfx/select_category"},
    {Button_Click_03, "sfx/place_item"},
    {Button_Click_04, "sound_effect/button_click_04"},
    {Button_Click_05, "sound_effect/button_click_05"},
    {Button_Click_06, "sound_effect/button_click_06"},
    {Button_Click_07, "sfx/button_item_release"},
    {Place_Item, "sfx/place_item"},
    {Buy_item, "sfx/buy_item"},
    {Camera_Flash, "sfx/camera_flash"},
    {Popup_Open, "sfx/popup_open"},
    {Popup_Close, "sfx/popup_close"},
    {Xp_Counter_loop, "sfx/xp_counter_loop"},
    {Score_Counter_loop, "sfx/score_counter_loop"},
    {Start_Production, "sfx/start_production"},
    {Collect, "sfx/collect"},
    {Designer_Show, "sfx/applause_for_designer_after_fashion_show"},
    {Claim_Daily_Reward, "sfx/claim_daily_reward"},
    {Coin_Add, "sfx/coin_add_to_bar"},
    {Level_Up, "sfx/level_up"},
    {Win_Fashion_Show, "sfx/win_fashion_show"},
    {fashion_vestra_dressup_music, "bgm/fashion_vestra_dressup_music"},
    {fashion_vestra_map_music, "bgm/fashion_vestra_map_music"},
    {fashion_vestra_fashionShow_music1, "bgm/show_music_1"},
    {fashion_vestra_fashionShow_music2, "bgm/show_music_2"},
    {fashion_vestra_fashionShow_music3, "bgm/show_music_3"},
    {fashion_vestra_fashionShow_music4, "bgm/show_music_4"},
    {fashion_vestra_fashionShow_music5, "bgm/show_music_5"},
    {fashion_vestra_fashionShow_Intro, "bgm/intro_music"},
};

constexpr std::array runwayMusic{fashion_vestra_fashionShow_music1, fashion_vestra_fashionShow_music2,
                                 fashion_vestra_fashionShow_music3, fashion_vestra_fashionShow_music4,
                                 fashion_vestra_fashionShow_music5};

constexpr const char* lastRunwayKey = "LastTShowBgAudio";

}  // namespace

void GameAudioData::InitAudioDatas() {
  for (const auto& [id, name] : sounds) AddAudioData(id, {name});
}

PavoAudioID GameAudioData::GetSceneBgMusicID(PavoSceneID sceneId) {
  switch (sceneId) {
    case PavoSceneID::CoverPage:
    case PavoSceneID::Map:
    case PavoSceneID::FashionShowPrepartion:
    case PavoSceneID::FTUEStage1:
      return fashion_vestra_map_music;
    case PavoSceneID::Intro:
      return fashion_vestra_fashionShow_Intro;
    case PavoSceneID::TShow:
      break;
    case PavoSceneID::None:
      return PavoAudioID::None;
    default:
      return fashion_vestra_dressup_music;
  }
  const auto last = static_cast<PavoAudioID>(preferences_->GetValue(lastRunwayKey, 0));
  PavoAudioID track = last;
  while (track == last) track = framework::GetRandomItem(runwayMusic, *random_);
  preferences_->SetValue(lastRunwayKey, static_cast<int>(track));
  return track;
}

}  // namespace game
