#include "game/map/Logo.h"

#include "engine/frame/World.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "studio/core/Popup.h"

namespace game {

using engine::PointerEvent;

// Twelve logos in a ring that scrolls sideways: tapped, moved by arrows or thrown. It always ends with one in the
// middle.
class LogoDesignPopup : public studio::PavoGenericPopupBase, public engine::DragHandler {
 public:
  Ref<engine::InputField> inpuField;
  std::shared_ptr<engine::Template> itemPrefab;
  Ref<SceneObject> itemUIParent;
  float itemSizeX = 180, scrollSpeed = 15, dragFactor = 10;
  FIELDS_AFTER(PavoGenericPopupBase, LogoDesignPopup, inpuField, itemPrefab, itemUIParent, itemSizeX, scrollSpeed,
               dragFactor)

  void OnBeginDrag(const PointerEvent&) override { way_ = 0; }
  void OnDrag(const PointerEvent& event) override { MoveAll(Across(event)); }
  void OnEndDrag(const PointerEvent& event) override { GlideTo(NearestTo(-Across(event) * dragFactor)); }

 protected:
  void OnStart() override {
    inpuField->SetValue(LabelName(*recordStateModel));
    logoIndex = recordStateModel->LogoIndex();
    for (int logo = 1; logo <= count; ++logo) {
      SceneObject& cell = itemPrefab->Instantiate(itemUIParent.Get());
      ImageOf(cell).Get<engine::Picture>()->sprite =
          GetWorld().assets->Load<engine::Sprite>(fmt::format("logo_{:02}", logo));
      taps_.push_back(cell.Get<studio::PavoUINormalButton>()->OnClickEvent.Connect(
          this, [this, &cell](studio::PavoUINormalButton&) { GlideTo(cell); }));
      Place(cell, itemSizeX * static_cast<float>(logoIndex - logo));
    }
    PavoGenericPopupBase::OnStart();
  }

  void OnUpdate(float seconds) override {
    // Above the keyboard while the name is written, and for a moment longer: a button that ends it must not slip away
    // from under the finger.
    constexpr float overKeyboard = 70, moment = 0.3f;
    raised_ = inpuField->IsEditing() ? moment : raised_ - seconds;
    Object().GetPane()->SetAnchoredPosition({0, raised_ > 0 ? overKeyboard : 0});
    if (way_ == 0) return;
    const float step = std::abs(way_) < 0.05f ? way_ : way_ * std::min(seconds * scrollSpeed, 1.f);
    MoveAll(step);
    way_ -= step;
    logoIndex = NearestTo(0).SiblingIndex() + 1;
  }

  void OnButtonClickWithButtonName(const std::string& buttonName) override {
    if (buttonName == "Left") way_ += itemSizeX;
    if (buttonName == "Right") way_ -= itemSizeX;
    if (buttonName == "Done") Done();
  }

 private:
  static constexpr int count = 12;
  static SceneObject& ImageOf(const SceneObject& cell) { return *cell.At("Image"); }

  void Done() {
    {
      const auto together = recordStateModel->SaveTogether();
      recordStateModel->SetLogoIndex(logoIndex);
      SetLabelName(*recordStateModel, inpuField->Value());
    }
    doneClickSignal->Dispatch(inpuField->Value());
    CloseBtnClick();
  }

  float Across(const PointerEvent& event) const {
    const engine::Interface& interface = *GetWorld().interface;
    const auto from = interface.ToLocal(*itemUIParent, event.position - event.movement);
    const auto to = interface.ToLocal(*itemUIParent, event.position);
    return from && to ? to->x - from->x : 0;
  }

  SceneObject& NearestTo(float x) const {
    return **std::ranges::min_element(itemUIParent->Children(), {}, [x](const auto& cell) {
      return std::abs(cell->transform.LocalPosition().x - x);
    });
  }
  void GlideTo(const SceneObject& cell) { way_ = -cell.transform.LocalPosition().x; }

  void MoveAll(float way) {
    for (const auto& cell : itemUIParent->Children()) Place(*cell, cell->transform.LocalPosition().x + way);
  }
  // What leaves at one end comes in at the other. The one in the middle is the largest.
  void Place(SceneObject& cell, float x) const {
    const float length = itemSizeX * count, limit = itemSizeX * (count + 2) / 2;
    if (x < -limit) x += length;
    if (x > limit) x -= length;
    cell.GetPane()->SetAnchoredPosition({x, 0});
    const float aside = std::min(std::abs(x) / itemSizeX, 1.f);
    ImageOf(cell).transform.SetLocalScale(glm::vec3(1.05f - 0.2f * aside));
  }

  Inject<GameRecordStateModel> recordStateModel;
  Inject<LogoDesignDoneClickSignal> doneClickSignal;
  int logoIndex = 1;
  float way_ = 0;     // that the ring still has to go
  float raised_ = 0;  // for how long yet
  std::vector<Connection> taps_;
};

std::string LabelName(const GameRecordStateModel& record) {
  return record.LogoName() == GameRecordData().logoName ? record.RoleName() : record.LogoName();
}

void SetLabelName(GameRecordStateModel& record, const std::string& name) {
  const auto together = record.SaveTogether();
  record.SetRoleName(name);
  record.SetLogoName(name);
}

void OpenLogoDesign(studio::PavoMainController& controller) {
  controller.ShowPopup("LogoDesignPopup", framework::IModalMaskType::CloseOnOutSideTap,
                       studio::PavoAudioID::Popup_Open);
}

void AddLogo(World& world) {
  world.types.Add<LogoDesignPopup>();
  world.contexts.AddBinder("game", [](engine::Context& game) { game.BindShared<LogoDesignDoneClickSignal>(); });
}

}  // namespace game
