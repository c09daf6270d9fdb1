#include "app/showroom/Dragging.h"

#include "engine/frame/World.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Interface.h"

namespace app {
namespace {

using namespace engine;

constexpr float size = 104;

std::string ShortName(const Sprite& sprite) {
  return sprite.name.substr(sprite.name.rfind('/') + 1);
}

// Something that hangs from the finger while it is dragged.
class Worn : public Component, public DragHandler {
 public:
  Ref<SceneObject> stage;
  glm::vec3 home{0};  // where it flies when it is dropped beside the stage

  void OnBeginDrag(const PointerEvent& event) override {
    Object().SetSiblingIndex(1000);
    GetWorld().tweens.Cancel(Object());
    GetWorld().tweens.Scale(Object(), glm::vec3(1.15f), 0.12f).Easing(Ease::BackOut);
    OnDrag(event);
  }
  void OnDrag(const PointerEvent& event) override {
    GetTransform().SetPosition(GetWorld().interface->ToWorld(event.position));
  }
  void OnEndDrag(const PointerEvent& event) override {
    Tweens& tweens = GetWorld().tweens;
    const auto place = GetWorld().interface->ToLocal(*stage, event.position);
    if (place && stage->GetPane()->Area().Contains(*place)) {
      GetWorld().sound->PlayOnce("sfx/place_item");
      tweens.Scale(Object(), glm::vec3(1), 0.25f).Easing(Ease::BackOut);
    } else {
      GetWorld().sound->PlayOnce("extra/fabric_slide");
      tweens.Move(Object(), home, 0.25f).Easing(Ease::QuadInOut);
      tweens.Scale(Object(), glm::vec3(0.3f), 0.25f).Then([object = Ref(Object())] { object->Destroy(); });
    }
  }
};

// A row of the list: sideways the finger takes the item out, otherwise it moves the list.
class Shelf : public Component, public DragHandler {
 public:
  std::shared_ptr<Sprite> sprite;
  Ref<ScrollView> list;
  Ref<SceneObject> stage;

  void OnMayDrag(const PointerEvent& event) override { list->OnMayDrag(event); }
  void OnBeginDrag(const PointerEvent& event) override {
    const glm::vec2 way = glm::abs(event.position - event.start);
    if (way.x > way.y) {
      taken_ = TakeOut();
      taken_->OnBeginDrag(event);
    } else {
      taken_ = nullptr;
      list->OnBeginDrag(event);
    }
  }
  void OnDrag(const PointerEvent& event) override { Mover().OnDrag(event); }
  void OnEndDrag(const PointerEvent& event) override { Mover().OnEndDrag(event); }

 private:
  DragHandler& Mover() const { return taken_ ? static_cast<DragHandler&>(*taken_) : *list; }
  Worn* TakeOut() const {
    SceneObject& item = stage->AddChild(ShortName(*sprite));
    item.AddPane().SetSize(glm::vec2(size));
    Picture& picture = item.Add<Picture>();
    picture.sprite = sprite;
    picture.keepsAspect = true;
    Worn& worn = item.Add<Worn>();
    worn.stage = stage;
    worn.home = GetTransform().Position();
    return &worn;
  }
  Ref<Worn> taken_;
};

}  // namespace

void Wardrobe::OnStart() {
  for (const auto& sprite : items) {
    SceneObject& made = cell->Instantiate(list->content.Get());
    made.SetName(ShortName(*sprite));
    made.At("Icon")->Get<Picture>()->sprite = sprite;
    Shelf& shelf = made.Add<Shelf>();
    shelf.sprite = sprite;
    shelf.list = list;
    shelf.stage = stage;
  }
}

}  // namespace app
