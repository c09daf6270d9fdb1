// What every game built on the framework knows of its player and its run.
#pragma once

#include "framework/data/Elements.h"
#include "framework/data/Models.h"

namespace framework {

struct SettingsStateData {
  static constexpr std::string_view GetStateName() { return "settingsState"; }
  bool sound = true, music = true, vibration = true;
  std::string language;  // as the table of texts writes it
  std::vector<GenericPropertyData> properties;
  FIELDS(SettingsStateData, sound, music, vibration, language, properties)
};

class SettingsStateModel : public StateModel<SettingsStateData> {
 public:
  bool SoundOn() const { return _data.sound; }
  bool MusicOn() const { return _data.music; }
  bool VibrationOn() const { return _data.vibration; }
  const std::string& Language() const { return _data.language; }

  // Each saves at once and answers whether that went well.
  bool ToggleSound() { return Store(_data.sound, !_data.sound); }
  bool ToggleMusic() { return Store(_data.music, !_data.music); }
  bool ToogleVibration() { return Store(_data.vibration, !_data.vibration); }
  bool SetLanguage(std::string newLang) { return Store(_data.language, std::move(newLang)); }
};

// Lives for the run only.
class GameStateModel {
 public:
  bool GameStarted() const { return _gameStarted; }
  void StartGame() { _gameStarted = true; }
  const std::string& CurrentSceneName() const { return _currentSceneName; }
  void StartScene(std::string sceneName) { _currentSceneName = std::move(sceneName); }

 private:
  bool _gameStarted = false;
  std::string _currentSceneName;
};

}  // namespace framework
