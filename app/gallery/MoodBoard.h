// A board on which garments from a long list are pinned: what every screen of the game is made of, in one place.
#pragma once

#include "engine/ui/Text.h"
#include "studio/core/TweenWidgets.h"
#include "studio/touch/TouchPriority.h"
#include "studio/ui/ItemList.h"

namespace app {

class MoodBoard : public framework::GameView {
 public:
  struct Shelf {  // what a tab shows
    std::string icon;
    std::vector<std::string> folders;
    FIELDS(Shelf, icon, folders)
  };
  std::vector<Shelf> shelves;
  int most = 60;
  int coins = 3000;
  engine::Ref<studio::ItemList> tabs;
  engine::Ref<studio::PavoScrollControl> items;
  engine::Ref<engine::SceneObject> board, pins;  // where things may hang, and what they hang on
  std::shared_ptr<engine::Template> pin;
  engine::Ref<studio::PavoTweenShowOrHide> wardrobe, card;
  engine::Ref<engine::Picture> cardIcon;
  engine::Ref<engine::Text> cardName, purse;
  FIELDS(MoodBoard, shelves, most, coins, tabs, items, board, pins, pin, wardrobe, card, cardIcon, cardName, purse)
  OPERATIONS(MoodBoard, TurnWardrobe, Unpin)

  void TurnWardrobe();  // it comes or goes
  void Unpin();         // what is chosen on the board
  bool Pay(int price);

 protected:
  void OnStart() override;

 private:
  struct Garment {
    std::string name, path;
    studio::PavoLockableItemData lock;
  };
  void Open(const Shelf& shelf);
  void Fill();
  void Pin(const studio::ItemCell& cell, glm::vec2 screen);
  engine::SceneObject* PinAt(glm::vec2 screen) const;
  void Choose(engine::SceneObject* pinned);
  void Drag(const engine::Gesture& gesture);
  void Resize(const engine::Gesture& gesture);
  bool IsOnBoard(glm::vec2 screen) const;
  engine::Routine Explain();
  void ShowPurse();

  engine::Inject<studio::PavoAudio> audio_;
  std::vector<Garment> garments_;
  std::shared_ptr<studio::IPavoLockStateModel> owned_;
  engine::Ref<engine::SceneObject> chosen_, held_;
  std::vector<engine::Connection> listening_;
};

// Takes the coins of the board.
class GalleryLock : public studio::PavoLockableStateControl {
 public:
  FIELDS_AFTER(PavoLockableStateControl, GalleryLock)
  void Work() override;
};

void AddGallery(engine::World& world);

}  // namespace app
