#include "framework/online/people/SocialMap.h"

namespace framework {

void SocialMapView::OnRegister() {
  GameView::OnRegister();
  if (!Object().Get<IMapImagesDisplayer>())
    LogError("Cannot find a behaviour implementing the map images displayer interface");
  ShowImagesOnMap();
}

void SocialMapView::AddListeners() {
  updates_ = relationshipsUpdateSignal->Connect(this, [this] {
    engine::Log("MapView.OnRelationshipsUpdated triggered - Attempt to display friends images");
    ShowFriends();
  });
  images_ = socialImageReadySignal->Connect(this, [this](const std::string&) { ShowPlayer(); });
}

void SocialMapView::ShowImagesOnMap() {
  ShowPlayer();
  ShowFriends();
}

void SocialMapView::ShowPlayer() {
  Show(socialStateModel->GetProfileImage(), syncService->GetMaxProgress());
}

void SocialMapView::ShowFriends() {
  engine::Warn("MapPlayerView: Getting list of friends. Friend count {}", relationshipStateModel->GetFriendCount());
  engine::Warn("MapPlayerView: Showing image thumbnails of friends per level");
  for (const RelationshipStateData& other : relationshipStateModel->GetAllSharedState())
    Show(other.image, other.progress.maxLevel);
}

void SocialMapView::Show(const AssetData& face, int level) {
  if (face.value.empty() || level <= 0) return;
  remoteImageService->LoadFace(face).Then(this, [this, level](const RemoteImage& image) {
    if (auto* map = Object().Get<IMapImagesDisplayer>()) map->DisplayImageForLevel(level, image);
  });
}

}  // namespace framework
