// The player picks one of her own pictures: the newest of her picture folder. None of them leaves the machine.
#pragma once

#include "game/Fwd.h"
#include "game/diy/photos/PhotoFile.h"
#include "studio/core/DeviceAuthorization.h"
#include "studio/core/MainController.h"

namespace game {

enum class AlbumProcessResult { None, Succeed, Failed, Cancelled };

class PhotoAlbumControl : public engine::Alive {
 public:
  using PickedAction = std::function<void(const engine::Image* picture)>;  // null when there is none

  // Asks whether it may, then shows the album and waits for her choice.
  Routine PhotoAlbumPickImage(PickedAction picked);
  AlbumProcessResult Result() const { return m_ProcessResult; }
  const std::filesystem::path& ImagePath() const { return m_PickedImagePath; }

 private:
  void PhotoAlbumChooserSucceededEvent(const std::filesystem::path& imagePath);
  void PhotoAlbumChooserCancelledEvent();

  Inject<framework::GameApplication> kernel_;
  Inject<studio::PavoMainController> mainController_;
  Inject<studio::AndroidAuthorizationBinding> permissions_;
  AlbumProcessResult m_ProcessResult = AlbumProcessResult::None;
  std::filesystem::path m_PickedImagePath;
  std::optional<bool> isAllowed_;
  Connection chosen_, closed_;
};

void AddPhotoAlbum(World& world);

}  // namespace game
