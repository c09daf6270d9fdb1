#include "engine/ui/UiTypes.h"

#include "engine/object/ComponentTypes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace engine {

void AddUiTypes(ComponentTypes& types) {
  types.Add<Canvas>("Canvas");
  types.Add<CanvasGroup>("CanvasGroup");
  types.Add<Mask>("Mask");
  types.Add<Picture>("Picture");
  types.Add<RawPicture>("RawPicture");
  types.Add<Text>("Text");
  types.Add<PointerTrigger>("PointerTrigger");
  types.Add<Button>("Button");
  types.Add<Toggle>("Toggle");
  types.Add<ToggleGroup>("ToggleGroup");
  types.Add<Slider>("Slider");
  types.Add<InputField>("InputField");
  types.Add<DropDown>("DropDown");
  types.Add<ScrollView>("ScrollView");
  types.Add<ScrollBar>("ScrollBar");
  types.Add<GridLayout>("GridLayout");
  types.Add<HorizontalLayout>("HorizontalLayout");
  types.Add<VerticalLayout>("VerticalLayout");
  types.Add<ContentFitter>("ContentFitter");
}

}  // namespace engine
