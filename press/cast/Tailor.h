// Clothes: shells cut from the smooth surface around the figure, and skirts that are hung from rings.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Pattern.h"

namespace press::cast {

class Tailor {
 public:
  Tailor(const Base& base, const Sculptor& sculptor);

  // A garment as content/cast/garments.json describes it, as one mesh.
  Draft Make(const engine::Json& garment) const;
  // The same before it was cut to size: the garment and, each on its own, what the scissors take away.
  std::vector<Draft> MakeRough(const std::string& id, const engine::Json& garment) const;

 private:
  Surface Shell(const engine::Json& cut) const;
  Piece Finish(const Surface& shell, const engine::Json& cut, const engine::Json& zones) const;
  Surface Hang(const engine::Json& cut) const;
  Piece Skirt(const engine::Json& cut, const engine::Json& zones) const;
  std::vector<float> Outline(float height, int directions, float ease) const;
  void HangOnPanels(Surface& skirt, float tight) const;
  Draft Sew(const engine::Json& garment, float ease) const;

  const Base& base_;
  const Sculptor& sculptor_;
  Surface loose_;       // what shells are made from
  Points suit_, away_;  // the bodysuit's surface and its normals: nothing may come closer
};

}  // namespace press::cast
