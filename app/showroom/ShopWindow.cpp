#include "app/showroom/ShopWindow.h"

namespace app {

void ExhibitCard::SetData(const std::string& sprite) {
  picture->sprite = GetWorld().assets->Load<engine::Sprite>(sprite);
}

void ShopWindow::OnStart() {
  GameView::OnStart();
  choices_ =
      cards->ToggleSelectedEvent.Connect(this, [this](ExhibitCard&) { window->OpenView(cards->SelectedIndex()); });
  cards->SetItems(exhibits);
  cards->SelectItemByIndex(0);
}

}  // namespace app
