// The way of a design from a garment into files and back: canvases become pictures, ornaments become one mesh that
// moves with the cloth, and a photo of the garment alone is its icon.
#pragma once

#include "engine/draw/Image.h"
#include "engine/draw/SolidRenderer.h"
#include "studio/design/DesignStore.h"

namespace studio {

using engine::Image;
using engine::Texture;

// The garment's material properties that hold what the player made: patterns, and above them paint and stickers.
inline constexpr const char *mainTexture = "_MainTex", *decalTexture = "_DecalTex";

// On an ornament that was put on a garment.
class DIYDecorationItem : public Component {
 public:
  static constexpr int none = -1;

  DIYDecorationData Data;
  int AttachedTriangeIndex = none;  // of the garment's mesh
  float Angle = 0;                  // about its own front, in degrees
};

// What canvases and cameras film has its colours multiplied with alpha, and so has what cloth wears. Files have not.
Image FromFilm(Image picture);
std::shared_ptr<Texture> ToCloth(Image picture);
std::shared_ptr<Texture> PlainCloth();  // nothing on it

// What a camera sees now, with fine edges and nothing behind. It films for nobody else.
Image TakePhoto(engine::Camera& camera, int pixels);

// Alone and from the front, as wide or as high as the picture.
Image CaptureDressIcon(SceneObject& garment, int pixels);
std::vector<DIYCustomizedDecorationData> GenerateDecorationDatas(const engine::SolidRenderer& garment);

// All ornaments as one mesh on the garment's bones. An ornament that no longer exists is left out.
engine::MeshData GenerateDecorationContent(const std::vector<DIYCustomizedDecorationData>& ornaments,
                                           const engine::MeshData& garment, engine::Assets& assets);
// Takes the place of those that the garment had; without any, they go.
void AddDecorations(const std::vector<DIYCustomizedDecorationData>& ornaments, engine::SolidRenderer& garment);

}  // namespace studio
