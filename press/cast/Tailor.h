// Clothes: shells cut from the smooth surface around the figure, and skirts that are hung from rings.
#pragma once

#include "engine/data/Json.h"
#include "press/cast/Draft.h"

namespace press::cast {

class Tailor {
 public:
  Tailor(const Base& base, const Sculptor& sculptor);

  // A garment as content/cast/garments.json describes it.
  std::vector<Draft> Make(const std::string& id, const engine::Json& garment) const;

 private:
  Surface Shell(const engine::Json& cut) const;
  Draft Lay(const Surface& shell) const;
  Draft Skirt(const engine::Json& cut) const;
  std::vector<float> Outline(float height, int directions, float ease) const;
  void HangOnPanels(Draft& skirt) const;

  const Base& base_;
  const Sculptor& sculptor_;
  Surface loose_;       // what shells are made from
  Points suit_, away_;  // the bodysuit's surface and its normals: nothing may come closer
};

}  // namespace press::cast
