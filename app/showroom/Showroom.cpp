#include "app/showroom/Showroom.h"

#include "app/showroom/Dragging.h"
#include "app/showroom/Gallery.h"
#include "app/showroom/Phrasebook.h"
#include "app/showroom/Picker.h"
#include "app/showroom/PlayRecord.h"
#include "app/showroom/PopupSamples.h"
#include "app/showroom/Salon.h"
#include "app/showroom/ServiceDesk.h"
#include "app/showroom/ShopWindow.h"
#include "engine/frame/World.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Button.h"
#include "studio/core/Audio.h"

namespace app {
namespace {

using namespace engine;

// Gives every button of the scene its tap, and the music its switch, which is remembered.
class ShowroomSounds : public framework::GameView {
 public:
  Ref<Toggle> music;
  FIELDS(ShowroomSounds, music)
  OPERATIONS(ShowroomSounds, SwitchMusic)

  void SwitchMusic() { audio_->SetLayerEnable(studio::SoundLayer::Music, music->IsOn()); }

 private:
  void OnStart() override {
    GameView::OnStart();
    music->Set(audio_->GetLayerEnable(studio::SoundLayer::Music), Notify::No);
    for (Button* button : Object().FindAll<Button>(Search::All))
      taps_.push_back(button->Pressed.Connect(this, [this] { GetWorld().sound->PlayOnce("sfx/general_click"); }));
    for (Toggle* toggle : Object().FindAll<Toggle>(Search::All))
      taps_.push_back(toggle->Changed.Connect(this, [this](bool) { GetWorld().sound->PlayOnce("general_button"); }));
  }

  Inject<studio::PavoAudio> audio_;
  std::vector<Connection> taps_;
};

}  // namespace

void AddShowroom(World& world) {
  ComponentTypes& types = world.types;
  types.Add<ExhibitCard, ExhibitCards, Gallery, Picker, Phrasebook, PlayRecord, PopupSamples, Salon, ShopWindow,
            ShowroomSounds, Wardrobe>();
  AddServiceDesk(world);
}

}  // namespace app
