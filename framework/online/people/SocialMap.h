// Faces on a map of levels: the player's and her friends', each at the highest level that its owner has reached.
#pragma once

#include "framework/kernel/KernelServices.h"
#include "framework/online/people/Relationships.h"

namespace framework {

// Knows where each level lies. A component beside the view.
class IMapImagesDisplayer {
 public:
  virtual ~IMapImagesDisplayer() = default;
  virtual void DisplayImageForLevel(int level, const RemoteImage& image) = 0;
};

class SocialMapView : public GameView {
 public:
  void ShowImagesOnMap();

 protected:
  void OnRegister() override;
  void AddListeners() override;

 private:
  void ShowPlayer();
  void ShowFriends();
  void Show(const AssetData& face, int level);

  Inject<RemoteImageService> remoteImageService;
  Inject<SocialStateModel> socialStateModel;
  Inject<RelationshipStateModel> relationshipStateModel;
  Inject<RelationshipsUpdateSignal> relationshipsUpdateSignal;
  Inject<SocialImageReadySignal> socialImageReadySignal;
  Inject<ISyncService> syncService;
  Connection updates_, images_;
};

}  // namespace framework
