#include "engine/ui/UiTypes.h"

#include "engine/object/ComponentTypes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"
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
}

}  // namespace engine
