#include "app/showroom/ShopWindow.h"

#include "engine/frame/World.h"
#include "framework/scene/SceneManager.h"

namespace app {

void ExhibitCard::SetData(const std::string& sprite) {
  picture->sprite = GetWorld().assets->Load<engine::Sprite>(sprite);
}

void ShopWindow::OnStart() {
  GameView::OnStart();
  Object().Get<framework::SceneController>()->SceneStarted.Once(this, [this] { LayOut(); });
}

void ShopWindow::LayOut() {
  cards->templateData = Object().Get<framework::SceneController>()->GetResource("showroom/Exhibit");
  choices_ =
      cards->ToggleSelectedEvent.Connect(this, [this](ExhibitCard&) { window->OpenView(cards->SelectedIndex()); });
  cards->SetItems(exhibits);
  cards->SelectItemByIndex(0);
}

void ShopWindow::Call() {
  auto& scenes = *GetWorld().Find<framework::SceneManager>();
  if (!scenes.PendingLoad().empty()) return;  // somebody is on her way
  std::vector<engine::Ref<engine::SceneObject>> before;
  for (const std::string& scene : passersBy)
    if (engine::SceneObject* root = GetWorld().scenes.Root(scene)) before.emplace_back(*root);
  std::make_shared<framework::AdditiveSceneLoaderTask>(scenes, passersBy[calls_++ % passersBy.size()],
                                                       scenes.defaultSceneTransition, before)
      ->Start();
}

}  // namespace app
