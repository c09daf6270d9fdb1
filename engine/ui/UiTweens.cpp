#include "engine/ui/UiTweens.h"

#include "engine/frame/World.h"
#include "engine/ui/Picture.h"

namespace engine {
namespace {

// The component may go before its object.
template <class Owner, class T>
Tween& Change(Owner& owner, const T& from, const T& to, float seconds, void (*set)(Owner&, const T&)) {
  return owner.GetWorld().tweens.template Change<T>(owner.Object(), from, to, seconds,
                                                    [kept = Ref(owner), set](const T& now) {
                                                      if (kept) set(*kept, now);
                                                    });
}

}  // namespace

Tween& Recolor(Graphic& graphic, const Color& to, float seconds) {
  return Change<Graphic, Color>(graphic, graphic.color, to, seconds,
                                [](Graphic& g, const Color& now) { g.color = now; });
}

Tween& Fade(Graphic& graphic, float toAlpha, float seconds) {
  return Change<Graphic, float>(graphic, graphic.color.a, toAlpha, seconds,
                                [](Graphic& g, const float& now) { g.color.a = now; });
}

Tween& Fade(CanvasGroup& group, float toAlpha, float seconds) {
  return Change<CanvasGroup, float>(group, group.alpha, toAlpha, seconds,
                                    [](CanvasGroup& g, const float& now) { g.alpha = now; });
}

Tween& FillTo(Picture& picture, float toShare, float seconds) {
  return Change<Picture, float>(picture, picture.fill, toShare, seconds,
                                [](Picture& p, const float& now) { p.fill = now; });
}

}  // namespace engine
