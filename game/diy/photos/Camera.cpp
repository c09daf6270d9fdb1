#include "game/diy/photos/Camera.h"

#include "engine/device/Webcam.h"
#include "engine/frame/World.h"
#include "engine/ui/Picture.h"
#include "game/diy/garment/PatternSteps.h"
#include "game/diy/photos/PhotoFile.h"
#include "studio/core/DeviceAuthorization.h"
#include "studio/core/Popup.h"

namespace game {

using engine::Image;
using engine::Webcam;

class DIYCameraPopup : public studio::PavoGenericPopupBase {
 public:
  Ref<engine::RawPicture> m_RawImage, m_ShotImage;
  Ref<SceneObject> m_ButtonRoot, switchButton, ground;
  Ref<SceneObject> frame;  // what will be on the photo; all around it is darker
  FIELDS_AFTER(PavoGenericPopupBase, DIYCameraPopup, m_RawImage, m_ShotImage, m_ButtonRoot, switchButton, ground, frame)

  Ref<SceneObject> photoTag;

 protected:
  void OnStart() override {
    PavoGenericPopupBase::OnStart();
    cameras_ = webcams_->List();
    switchButton->SetActive(cameras_.size() > 1);
    InitCamera();
  }

  void OnUpdate(float) override {
    const glm::vec2 screen = Object().GetPane()->Size();
    frame->GetPane()->SetSize(glm::vec2(std::min(screen.x, screen.y)));
    if (m_InShot || isOver_) return;
    try {
      if (starting_.valid() && starting_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        camera_ = starting_.get();
        seen_ = GetWorld().clock.UnscaledTime();
      }
      if (camera_) Show(camera_->Newest());
    } catch (const Webcam::Fault& fault) {
      return GiveUp(fault.what());
    }
    const double patience = starting_.valid() ? 8 : 3;  // some take long to start
    if (GetWorld().clock.UnscaledTime() - seen_ > patience) GiveUp("it gives no pictures");
  }

  void CloseBtnClick() override {
    if (!m_InShot) PavoGenericPopupBase::CloseBtnClick();
  }
  void ClosePopup() override {
    ClearAssets();
    PavoGenericPopupBase::ClosePopup();
  }

  void OnButtonClickWithButtonName(const std::string& buttonName) override {
    if (m_InShot || !picture_) return;
    if (buttonName == "camera_shot") StartRoutine(CameraShot());
    if (buttonName == "camera_switch") SwitchCamera();
  }

 private:
  void InitCamera() {
    m_RawImage->color.a = 0;
    if (cameras_.empty()) return GiveUp("there is none");
    seen_ = GetWorld().clock.UnscaledTime();
    starting_ = Apart([webcams = webcams_.Share(), name = cameras_[current_]] { return webcams->Open(name); });
  }
  void SwitchCamera() {
    ClearAssets();
    current_ = (current_ + 1) % cameras_.size();
    InitCamera();
  }
  void ClearAssets() {
    camera_.reset();
    starting_ = {};
    picture_.reset();
  }

  // What it shows moves as in a mirror, and fills the screen.
  void Show(std::optional<Image> picture) {
    if (!picture) return;
    seen_ = GetWorld().clock.UnscaledTime();
    picture_ = std::move(picture);
    m_RawImage->texture = std::make_shared<engine::Texture>(*picture_);
    m_RawImage->color.a = 1;
    UpdateUVRect();
  }
  void UpdateUVRect() {
    const glm::vec2 screen = Object().GetPane()->Size();
    const float wanted = screen.x / screen.y;
    const float given = static_cast<float>(picture_->Width()) / static_cast<float>(picture_->Height());
    const glm::vec2 part = wanted > given ? glm::vec2(1, given / wanted) : glm::vec2(wanted / given, 1);
    m_RawImage->uv = {(1 + part.x) / 2, (1 - part.y) / 2, -part.x, part.y};
  }

  void GiveUp(const std::string& why) {
    isOver_ = true;
    engine::Warn("The camera cannot be used: {}", why);
    device_->ShowToast(texts_->Get("txt_camera_silent"));
    CloseBtnClick();
  }

  // The part within the frame, as she saw it.
  Image Photo() const {
    const engine::Rect& seen = m_RawImage->uv;
    const glm::vec2 screen = Object().GetPane()->Size();
    const float all = seen.height * static_cast<float>(picture_->Height());  // pixels from the screen's lower edge up
    const int side = static_cast<int>(all * std::min(screen.x, screen.y) / screen.y);
    Image photo = picture_->Part((picture_->Width() - side) / 2, (picture_->Height() - side) / 2, side, side);
    for (int y = 0; y < side; ++y) std::reverse(&photo.At(0, y), &photo.At(0, y) + side);
    return photo;
  }

  Routine CameraShot() {
    m_InShot = true;
    const Image photo = Photo();
    ClearAssets();
    soundManagerPop->PlaySound({"sfx/camera_flash"}, framework::SoundLayer::Main, false);
    for (SceneObject* seen : {m_ButtonRoot.Get(), &m_RawImage->Object(), frame.Get(), ground.Get()})
      seen->SetActive(false);
    SceneObject& flying = m_ShotImage->Object();
    m_ShotImage->texture = std::make_shared<engine::Texture>(photo);
    flying.GetPane()->SetSize(frame->GetPane()->Size());
    flying.SetActive(true);
    constexpr float flight = .5f, small = .15625f;
    if (photoTag) GetWorld().tweens.Move(flying, photoTag->transform.Position(), flight);
    GetWorld().tweens.Scale(flying, glm::vec3(small), flight);
    co_await engine::Seconds{flight};
    PatternTextureGenerateSignal->Dispatch(photo, 1);
    m_InShot = false;
    CloseBtnClick();
  }

  Inject<engine::Webcams> webcams_;
  Inject<engine::Device> device_;
  Inject<studio::PavoLocalization> texts_;
  Inject<DIYPatternTextureGenerateSignal> PatternTextureGenerateSignal;
  std::vector<std::string> cameras_;
  std::size_t current_ = 0;
  std::future<std::unique_ptr<Webcam>> starting_;
  std::unique_ptr<Webcam> camera_;
  std::optional<Image> picture_;  // the newest
  double seen_ = 0;               // when it came, or the camera was started
  bool m_InShot = false, isOver_ = false;
};

bool HasCamera(const World& world) {
  return !world.contexts.Find("game")->Get<engine::Webcams>()->List().empty();
}

void OpenCamera(World& world, Ref<SceneObject> photoTag) {
  engine::Context& game = *world.contexts.Find("game");
  const auto open = [controller = Ref(game.Get<studio::PavoMainController>().get()), photoTag](bool granted) {
    if (!granted || !photoTag || !controller) return;
    auto* popup = controller->ShowPopup<DIYCameraPopup>("diy/DIYCameraPopup", framework::IModalMaskType::NonMasked);
    if (popup) popup->photoTag = photoTag;
  };
  game.Get<studio::AndroidAuthorizationBinding>()->RequestPermission("android.permission.CAMERA",
                                                                     "txt_permission_rationale_use_camera", open);
}

void AddCamera(World& world) {
  world.types.Add<DIYCameraPopup>();
  world.contexts.AddBinder("game", [](engine::Context& game) { game.Bind<engine::Webcams, engine::SystemWebcams>(); });
}

}  // namespace game
