#include "framework/online/people/Pictures.h"

#include "engine/data/Digest.h"
#include "engine/device/Log.h"
#include "engine/device/Web.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Settings.h"

namespace framework {

std::string RemoteImageService::StorageUrl() const {
  const std::string& chosen = kernel_->GetWorld().machine.server;
  const std::string storage = chosen.empty() ? FenroConstants::StorageServer : chosen + "storage";
  const DataElement connection = texts_->GetConfiguration("connection");
  if (connection.ContainsKey("storageBucketId")) return storage + "/" + connection["storageBucketId"].ToString();
  engine::Error("Cannot fetch image from storage, bucket Id is not defined");
  return storage;
}

engine::Task<RemoteImage> RemoteImageService::LoadRemoteImage(const AssetData& asset) {
  if (asset.assetType == AssetType::Image) return getCachedRequest(asset.value);
  if (asset.assetType == AssetType::ServerImage) return getCachedRequest(StorageUrl() + "/" + asset.value);
  engine::Error("Attempting to loading remote image which is not of ServerImage type");
  return engine::Task<RemoteImage>::Rejected("no picture");
}

engine::Task<RemoteImage> RemoteImageService::LoadFace(const AssetData& asset) {
  return asset.assetType == AssetType::ServerImage ? LoadRemoteImage(asset) : getCachedRequest(asset.value);
}

engine::Task<RemoteImage> RemoteImageService::getCachedRequest(const std::string& url) {
  if (!url.starts_with("https://") && !url.starts_with("http://"))
    return engine::Task<RemoteImage>::Rejected("no web address");
  const std::filesystem::path file =
      kernel_->GetWorld().machine.paths.cache / "pictures" / engine::Digest().Add(url).Text();
  if (std::filesystem::exists(file)) {
    try {
      return engine::Task<RemoteImage>::Resolved(std::make_shared<engine::Image>(engine::Image::Load(file)));
    } catch (const std::exception&) {  // it was cut off, so it comes anew
      std::error_code ignored;
      std::filesystem::remove(file, ignored);
    }
  }
  const engine::Task<RemoteImage> answer;
  kernel_->StartRoutine(Download(*kernel_, url, file, answer));
  return answer;
}

Routine RemoteImageService::Download(GameApplication& kernel, std::string url, std::filesystem::path file,
                                     engine::Task<RemoteImage> answer) {
  const auto load = kernel.GetWorld().machine.web->Send({.address = url});
  while (!load->done) co_await engine::NextFrame{};
  if (!load->error.empty() || load->status != 200) co_return answer.Reject(url + " cannot be loaded: " + load->error);
  try {
    const auto image = std::make_shared<engine::Image>(engine::Image::Decode(load->body));
    engine::World::Guard([&] {  // a full disk hides no picture
      std::filesystem::create_directories(file.parent_path());
      engine::WriteFile(file, load->body);
    });
    answer.Resolve(image);
  } catch (const std::exception& fault) {
    answer.Reject(url + ": " + fault.what());
  }
}

}  // namespace framework
