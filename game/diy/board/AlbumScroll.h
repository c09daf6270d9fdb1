// Pages side by side, one of them in the middle. They are swiped, or turned by buttons, by the dots below or by arrow
// keys, and always come to rest on one.
#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/ScrollView.h"
#include "game/Fwd.h"
#include "studio/ui/ItemList.h"

namespace game {

class AlbumScroll : public framework::GameView {
 public:
  Ref<engine::ScrollView> scrollRect;
  Ref<studio::ItemList> gridLayout, pointersGridLayout;
  Ref<engine::CanvasGroup> nextButton, previousButton;
  Ref<engine::Text> currentCharacterText;
  float lerpSpeed = 8;
  bool loop = true;  // after the last page comes the first
  FIELDS(AlbumScroll, scrollRect, gridLayout, pointersGridLayout, nextButton, previousButton, currentCharacterText,
         lerpSpeed, loop)
  OPERATIONS(AlbumScroll, Next, Previous)

  Event<int> Opened;  // a page was tapped

  void Show(const std::vector<studio::ItemCell::MakeIcon>& pages, int first);
  int Current() const { return current_; }
  void Next() { Turn(1); }
  void Previous() { Turn(-1); }

 protected:
  void OnUpdate(float seconds) override;

 private:
  int Count() const { return static_cast<int>(gridLayout->content->Children().size()); }
  void Turn(int pages);
  void GoToCurrentCharacter(int page);
  float WayTo(int page) const;  // that the pages have to move
  void Move(float way) const;
  void Settle();  // after a finger has left them

  int current_ = 0;
  bool isLerping = false, wasDragged_ = false;
  Connection taps_, dots_;
};

}  // namespace game
