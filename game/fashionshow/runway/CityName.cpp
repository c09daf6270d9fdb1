#include "game/fashionshow/runway/CityName.h"

#include "engine/draw/Graphics.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/frame/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"

namespace game {

// Letters are the interface's, and the world has none: so they are drawn into a picture, once.
void TShowCityName::OnStart() {
  GameView::OnStart();
  const FashionShow show = FashionShowManager->GetCurFashionShowData();
  engine::Interface* interface = GetWorld().interface;
  if (!show || !interface) return;
  SceneObject& sign = letters->Instantiate(nullptr);
  sign.Find<engine::Text>()->text = show->m_fashionShowCityEnName;
  const glm::ivec2 size = interface->Window();
  const auto picture = std::make_shared<engine::RenderTexture>(size.x, size.y);
  {
    const engine::TargetScope scope(picture.get());
    engine::Graphics::Get().Clear({1, 1, 1, 0});
    sign.Get<engine::Canvas>()->Draw(*interface);
  }
  const float height = sign.GetPane()->Size().y;  // a narrow window shows all of it smaller
  sign.Destroy();
  auto sprite = std::make_shared<engine::Sprite>(picture);
  sprite->size *= height / sprite->size.y;
  Object().Get<engine::SpriteRenderer>()->sprite = std::move(sprite);
}

}  // namespace game
