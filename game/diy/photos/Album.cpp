#include "game/diy/photos/Album.h"

#include "engine/frame/World.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include "framework/kernel/GameApplication.h"
#include "studio/core/MainController.h"
#include "studio/core/Popup.h"

namespace game {

namespace {

constexpr int patternSide = 512;

// Shows the middle of a picture that is not square.
engine::Rect SquareOf(const engine::Image& picture) {
  const float width = static_cast<float>(picture.Width()), height = static_cast<float>(picture.Height());
  const float side = std::min(width, height);
  return {(1 - side / width) / 2, (1 - side / height) / 2, side / width, side / height};
}

}  // namespace

// Only the rows in sight have cells, so thousands of pictures open as fast as ten.
class AlbumPopup : public studio::PavoGenericPopupBase {
 public:
  Ref<SceneObject> window, grid, empty;
  std::shared_ptr<engine::Template> cell;
  FIELDS_AFTER(PavoGenericPopupBase, AlbumPopup, window, grid, empty, cell)

  Event<const std::filesystem::path&> Chosen;

 protected:
  void OnStart() override {
    PavoGenericPopupBase::OnStart();
    constexpr std::size_t most = 5000;
    search_ = Apart([folder = GetWorld().machine.paths.pictures] { return NewestPictures(folder, most); });
  }

  void OnUpdate(float) override {
    if (search_.valid() && search_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      for (auto& file : search_.get()) photos_.push_back({.file = std::move(file)});
      Arrange();
    }
    ShowPictures();
    const float top = grid->GetPane()->AnchoredPosition().y;
    const int first = static_cast<int>(top / step) - 1;
    const int last = static_cast<int>((top + window->GetPane()->Size().y) / step) + 1;
    for (int i = 0; i < std::ssize(photos_); ++i) {
      const bool isNear = i / columns >= first && i / columns <= last;
      if (isNear && !photos_[i].cell) Open(photos_[i], i);
      if (!isNear && photos_[i].cell) Close(photos_[i]);
    }
  }

  void OnUIButtonClick(studio::PavoUINormalButton& button) override {
    PavoGenericPopupBase::OnUIButtonClick(button);
    const auto photo = std::ranges::find_if(photos_, [&](const Photo& each) { return each.cell == &button.Object(); });
    if (photo == photos_.end() || !photo->isShown) return;
    Chosen(photo->file);
    CloseBtnClick();
  }

 private:
  static constexpr int columns = 4;
  static constexpr float step = 192, edge = 14;

  struct Photo {
    std::filesystem::path file;
    Ref<SceneObject> cell;
    PhotoLoad load;
    bool isShown = false;
  };

  void Arrange() {
    const int rows = (static_cast<int>(photos_.size()) + columns - 1) / columns;
    grid->GetPane()->SetHeight(static_cast<float>(rows) * step + 2 * edge);
    empty->SetActive(photos_.empty());
    for (int i = 0; i < std::ssize(photos_); ++i)
      if (photos_[i].cell) Place(*photos_[i].cell, i);
  }
  static void Place(SceneObject& made, int index) {
    made.GetPane()->SetAnchoredPosition({(static_cast<float>(index % columns) - (columns - 1) / 2.f) * step,
                                         -edge - static_cast<float>(index / columns) * step});
  }

  void Open(Photo& photo, int index) {
    SceneObject& made = cell->Instantiate(grid.Get());
    Place(made, index);
    photo.cell = made;
  }
  void Close(Photo& photo) {
    photo.cell->Destroy();
    if (photo.load.IsUnderWay()) left_.push_back(photo.load);
    photo = {.file = std::move(photo.file)};
  }

  // A few at a time, on threads of their own. What turns out to be no picture leaves no gap.
  void ShowPictures() {
    constexpr int side = 160, most = 3;
    std::erase_if(left_, [](const PhotoLoad& load) { return load.IsSettled(); });
    auto underWay =
        std::ranges::count_if(photos_, [](const Photo& photo) { return photo.load.IsUnderWay(); }) + std::ssize(left_);
    bool hasBroken = false;
    for (Photo& photo : photos_) {
      if (!photo.cell || photo.isShown) continue;
      if (photo.load.IsSettled()) {
        photo.isShown = true;
        hasBroken |= !Show(photo);
      } else if (!photo.load.IsUnderWay() && underWay < most) {
        photo.load = PhotoLoad(photo.file, side, kernel_->dispatcher);
        ++underWay;
      }
    }
    if (!hasBroken) return;
    std::erase_if(photos_, [](const Photo& photo) { return photo.isShown && !photo.cell; });
    Arrange();
  }
  static bool Show(Photo& photo) {
    const auto& picture = photo.load.Result();
    if (!picture) {
      photo.cell->Destroy();
      photo.cell = nullptr;
      return false;
    }
    auto& shown = *photo.cell->Find<engine::RawPicture>(engine::Search::All);
    shown.texture = std::make_shared<engine::Texture>(*picture);
    shown.uv = SquareOf(*picture);
    shown.Object().SetActive(true);
    photo.load = {};
    return true;
  }

  Inject<framework::GameApplication> kernel_;
  std::vector<Photo> photos_;
  std::vector<PhotoLoad> left_;  // of cells that are out of sight again; they still take their time
  std::future<std::vector<std::filesystem::path>> search_;
};

// The permission's answer may come after the screen that asked has gone, so it is kept here.
Routine PhotoAlbumControl::PhotoAlbumPickImage(PickedAction picked) {
  isAllowed_.reset();
  permissions_->RequestPermission("android.permission.READ_EXTERNAL_STORAGE",
                                  "txt_permission_rationale_pick_from_gallery", [self = Ref(this)](bool granted) {
                                    if (self) self->isAllowed_ = granted;
                                  });
  co_await engine::Until{[this] { return isAllowed_.has_value(); }};
  m_ProcessResult = AlbumProcessResult::None;
  m_PickedImagePath.clear();
  const Ref<AlbumPopup> album = *isAllowed_ ? mainController_->ShowPopup<AlbumPopup>("diy/AlbumPopup") : nullptr;
  if (album) {
    chosen_ = album->Chosen.Connect(this, &PhotoAlbumControl::PhotoAlbumChooserSucceededEvent);
    closed_ = album->onClose.Connect(this, &PhotoAlbumControl::PhotoAlbumChooserCancelledEvent);
  }
  co_await engine::Until{[this, album] { return m_ProcessResult != AlbumProcessResult::None || !album; }};
  if (m_ProcessResult != AlbumProcessResult::Succeed) co_return picked(nullptr);
  const PhotoLoad photo(m_PickedImagePath, patternSide, kernel_->dispatcher);
  co_await photo;
  if (!photo.Result()) m_ProcessResult = AlbumProcessResult::Failed;
  picked(photo.Result() ? &*photo.Result() : nullptr);
}

void PhotoAlbumControl::PhotoAlbumChooserSucceededEvent(const std::filesystem::path& imagePath) {
  m_PickedImagePath = imagePath;
  m_ProcessResult = AlbumProcessResult::Succeed;
}

void PhotoAlbumControl::PhotoAlbumChooserCancelledEvent() {
  if (m_ProcessResult == AlbumProcessResult::None) m_ProcessResult = AlbumProcessResult::Cancelled;
}

void AddPhotoAlbum(World& world) {
  world.types.Add<AlbumPopup>();
  world.contexts.AddBinder("game", [](engine::Context& game) { game.BindShared<PhotoAlbumControl>(); });
}

}  // namespace game
