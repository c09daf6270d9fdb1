// Movements of what an interface shows; see engine/frame/Tween.h for how to go on with them.
#pragma once

#include "engine/frame/Tween.h"

namespace engine {

struct Color;
class CanvasGroup;
class Graphic;
class Picture;

Tween& Recolor(Graphic& graphic, const Color& to, float seconds);
Tween& Fade(Graphic& graphic, float toAlpha, float seconds);
Tween& Fade(CanvasGroup& group, float toAlpha, float seconds);
Tween& FillTo(Picture& picture, float toShare, float seconds);

}  // namespace engine
