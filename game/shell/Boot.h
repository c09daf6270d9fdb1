// What runs first, before the kernel. FirstSceneManager waits until all files of the game are on the device: stores
// that deliver them apart bring a downloader; a desktop has them from the beginning and goes on at once.
// GameAssetPreInitSample loads the bundles that every scene uses.
#pragma once

#include <cstdint>

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "framework/kernel/GameInitializer.h"
#include "game/Fwd.h"
#include "studio/core/DeviceAuthorization.h"
#include "studio/core/Resources.h"

namespace game {

struct DownloadProgressInfo {
  std::int64_t OverallTotal = 0, OverallProgress = 0;  // bytes
};

class IExpansionFileDownloader {
 public:
  virtual ~IExpansionFileDownloader() = default;
  virtual std::string GetMainOBBPath() = 0;  // empty until the file is there
  virtual void FetchOBB() = 0;               // begins
  virtual DownloadProgressInfo GetDownloadProgressInfo() = 0;
  virtual int GetDownloadState() = 0;  // as the store counts them
  virtual bool GetIsFinish() = 0;
  virtual void OnResumeDownload(bool pIsNoWifi) = 0;  // true: without Wi-Fi, too
};

std::string GetOBBDownloadStateStr(int state);
std::string HumanReadableFilesize(std::int64_t bytes);

class FirstSceneManager : public Component, public framework::IApplicationPreInit {
 public:
  Ref<SceneObject> progressPanel;
  Ref<engine::Text> m_ProcessText, m_SeverState;
  Ref<engine::Slider> m_ProcessImage;
  FIELDS(FirstSceneManager, progressPanel, m_ProcessText, m_SeverState, m_ProcessImage)

  std::shared_ptr<IExpansionFileDownloader> m_ObbDownloader;  // none: nothing has to be fetched

  void Init() override;

 protected:
  void OnUpdate(float seconds) override;

 private:
  Routine DownLoadObb();
  Routine AskForStorage();
  Routine Fetch();
  void ShowProgress(const DownloadProgressInfo& progress);

  std::optional<studio::AndroidAuthorizationBinding> permissions_;
  bool mayStore_ = false, isLoading_ = false;
};

// Shows how far it is only when it takes long.
class GameAssetPreInitSample : public Component, public framework::IApplicationPreInit {
 public:
  Ref<SceneObject> panel;
  Ref<engine::Slider> _loadingBar;
  Ref<engine::Text> _loadingInfo;  // what could not be loaded
  FIELDS(GameAssetPreInitSample, panel, _loadingBar, _loadingInfo)

  void Init() override { StartRoutine(InitAsync()); }

 protected:
  void OnDestroy() override;

 private:
  Routine InitAsync();
  void UpdateLoadingProgress(float progress);

  std::shared_ptr<studio::LoadRequest> request_;
};

}  // namespace game
