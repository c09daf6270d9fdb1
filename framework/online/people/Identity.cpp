#include "framework/online/people/Identity.h"

namespace framework {

bool SocialStateModel::SetNetworkUserId(SocialNetwork network, std::string userId) {
  const SocialStateData::Text id = SocialStateData::IdOn(network);
  return id && Store(_data.*id, std::move(userId));
}

bool SocialStateModel::SetProfileImage(AssetData img) {
  if (img.assetType != AssetType::Image) return engine::Error("ProfileImage needs to be of type Image."), false;
  return Store(_data.profileImage, std::move(img));
}

void SocialStateModel::PerformAfterSync() {
  if (HasProfileImage()) socialImageReadySignal_->Dispatch(_data.profileImage.value);
}

}  // namespace framework
