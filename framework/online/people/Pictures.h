// Pictures from the web: banners of events, faces of friends. Each is downloaded once and then read from this device.
//
//   pictures->LoadRemoteImage(event.banner).Then(this, [this](const RemoteImage& image) { ... });
#pragma once

#include "engine/draw/Image.h"
#include "engine/frame/Task.h"
#include "framework/data/Elements.h"
#include "framework/kernel/Resources.h"

namespace framework {

using RemoteImage = std::shared_ptr<const engine::Image>;

class RemoteImageService : public engine::Alive {
 public:
  std::string StorageUrl() const;  // of what players have uploaded
  engine::Task<RemoteImage> LoadRemoteImage(const AssetData& asset);
  engine::Task<RemoteImage> LoadFace(const AssetData& asset);          // of a player, whose records may name no type
  engine::Task<RemoteImage> getCachedRequest(const std::string& url);  // http(s) only

 private:
  static Routine Download(GameApplication& kernel, std::string url, std::filesystem::path file,
                          engine::Task<RemoteImage> answer);
  Inject<GameApplication> kernel_;
  Inject<IConfigurationService> texts_;
};

}  // namespace framework
