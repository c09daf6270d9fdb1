// Parts of a screen for events. Each reads what runs when it comes: make it anew when that has changed.
#pragma once

#include "engine/ui/InputField.h"
#include "engine/ui/Picture.h"
#include "framework/online/live/EventSystem.h"

namespace framework {

// The player wants to play a level for an event. Who has levels listens.
struct PlayForEventSignal : engine::Signal<const std::string& /*event*/, const std::string& /*level*/> {};

class EventBannerView : public MainView {
 public:
  Ref<engine::RawPicture> bannerImage;
  Ref<engine::Text> eventCounter;  // how long it still runs
  FIELDS(EventBannerView, bannerImage, eventCounter)

 protected:
  void OnStart() override;
  void OnUpdate(float seconds) override;
  void Show(std::size_t asset, const Ref<engine::RawPicture>& picture);

  Inject<EventSystemService> eventSystemService;
  EventConfigData eventData;  // without an id: none runs

 private:
  Inject<RemoteImageService> remoteImageService;
  std::string daysLeft_;  // in the player's words
};

class EventAvailableView : public EventBannerView {
 public:
  Ref<engine::RawPicture> prizeImage;
  Ref<SceneObject> nameEntry;  // where the player says under which name she takes part
  FIELDS_AFTER(EventBannerView, EventAvailableView, prizeImage, nameEntry)
  OPERATIONS(EventAvailableView, RegisterToEvent)
  void RegisterToEvent();

 protected:
  void OnStart() override;
};

class EventCurentView : public EventBannerView {
 public:
  OPERATIONS(EventCurentView, Go)
  void Go();  // plays one of its levels

 private:
  Inject<PlayForEventSignal> playForEventSignal;
};

// Says which of the screens for events is the right one.
class EventExtendedView : public GameView {
 public:
  OPERATIONS(EventExtendedView, CheckEvents)
  void CheckEvents();

 protected:
  Inject<EventSystemService> eventSystemService;
};

// Takes part under the name that was entered.
class EventPlayerNameView : public MainView {
 public:
  Ref<engine::InputField> nameTextInput;
  FIELDS(EventPlayerNameView, nameTextInput)
  OPERATIONS(EventPlayerNameView, OnClick)
  void OnClick();

 protected:
  void OnStart() override;

 private:
  Inject<EventSystemService> eventSystemService;
  Inject<NetworkCheck> networkCheck;
  Inject<SocialStateModel> socialStateModel;
  std::string event_;
};

}  // namespace framework
