// What is painted on heads: the bare face, and make-up laid from flat drawings onto the head's texture.
#pragma once

#include "press/cast/Hair.h"
#include "press/cast/Head.h"
#include "press/cast/Picture.h"

namespace press::cast {

// White where the skin's colour shows through, with lips and a little colour on the cheeks. Alpha is the scalp, to be
// tinted like the hair, so that no style shows gaps.
Picture PaintFace(const Head& head, const Skull& skull, int size);

// Lays make-up from its flat drawing onto the head's texture. The series says in which frame it is drawn: "lipstick"
// and "painting" end up on the first texture coordinates, "eyeshadow" and "eyeline" on the second.
Picture LayMakeup(const Head& head, const std::string& series, const engine::Image& flat, int size);

}  // namespace press::cast
