// Renderers of meshes. Vertices are posed on the processor, into the world: without a graphics card that is several
// times faster than leaving it to shaders, and rays, bounds and baked copies come from the same vertices.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/animate/Puppet.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Shade.h"
#include "engine/object/ComponentTypes.h"

namespace engine {

class SolidRenderer : public Renderer {
 public:
  SolidRenderer();
  ~SolidRenderer() override;

  std::shared_ptr<Mesh> mesh;

  // Parts of the mesh have a material each; one more material draws the last part once again.
  std::size_t Passes() const { return mesh ? materials_.size() : 0; }
  void DrawPass(std::size_t index, float pixelsAMetre);  // from afar with fewer triangles

  // Parts that something else covers, a bit each. They are neither drawn nor throw shadows, whatever their material.
  void SetHidden(std::uint32_t parts) { hidden_ = parts; }
  const Material* Shown(std::size_t index) const {
    return index < 32 && (hidden_ >> index & 1) ? nullptr : MaterialAt(index);
  }

  SolidRenderer* AsSolid() override { return this; }
  Bounds WorldBounds() const override;
  const std::vector<PosedVertex>& Vertices() const;  // in the world, as they stand now

  // How much of the sky each vertex sees, 0 to 255, and which triangles can be seen at all; see Shade. An empty list
  // is full light and all triangles.
  ShadeSubject ForShade() const;  // what of it counts, at rest
  void SetShade(std::vector<std::uint8_t> open, std::vector<std::uint16_t> triangles, std::vector<SubMesh> parts);
  void Uncover();  // until the next SetShade all is seen, in full light where it was not before

 protected:
  virtual std::vector<glm::mat4> Matrices() const = 0;  // of the mesh's bones
  virtual const std::vector<SkinVertex>& Skin() const { return mesh->Data().skin; }
  virtual int ShapesVersion() const { return 0; }  // changes with what Skin answers
  void OnDisable() override;

 private:
  struct Buffers;
  void Upload();

  mutable std::vector<PosedVertex> posed_;
  mutable std::vector<glm::mat4> matrices_;
  mutable Bounds bounds_;
  mutable int posedMesh_ = 0, posedShapes_ = 0;  // versions
  mutable int pose_ = 0;                         // counts changes
  std::uint32_t hidden_ = 0;
  std::vector<std::uint8_t> open_;
  std::vector<std::uint16_t> seenTriangles_;
  std::vector<SubMesh> seenParts_;
  std::unique_ptr<Buffers> buffers_;
};

// One that moves as a whole.
class MeshRenderer final : public SolidRenderer {
 public:
  FIELDS(MeshRenderer, mesh, order, materials_)

 protected:
  std::vector<glm::mat4> Matrices() const override;
};

// One that bends with bones. They are objects, found by name below the skeleton; content may name it, else it is
// looked for upwards. What a missing bone would carry goes with the one whose joint is nearest.
class SkinnedMeshRenderer final : public SolidRenderer, public Shapeable {
 public:
  Ref<SceneObject> skeleton;
  FIELDS(SkinnedMeshRenderer, mesh, skeleton, order, materials_)

  void Bind(SceneObject& newSkeleton);
  const std::vector<Ref<SceneObject>>& Bones() const;  // in the order of the mesh's bones, null where missing
  void SetBones(std::vector<Ref<SceneObject>> bones);

  // 0 to 100, by the place in the mesh.
  int ShapeCount() const { return mesh ? static_cast<int>(mesh->Data().shapes.size()) : 0; }
  float ShapeWeight(int index) const;
  void SetShapeWeight(int index, float weight);
  void SetShape(std::string_view name, float weight) override;  // 0 to 1

  std::shared_ptr<Mesh> Bake() const;  // as it stands now, in this object's space, without bones

 protected:
  std::vector<glm::mat4> Matrices() const override;
  const std::vector<SkinVertex>& Skin() const override;
  int ShapesVersion() const override { return shapesVersion_; }

 private:
  void FindBones() const;
  void ChooseStandIns() const;

  mutable std::vector<Ref<SceneObject>> bones_;
  mutable std::vector<std::size_t> standIns_;  // whose matrix each takes
  mutable std::weak_ptr<Mesh> boundMesh_;
  std::vector<float> weights_;
  int shapesVersion_ = 0;
  mutable std::vector<SkinVertex> shaped_;
  mutable int shapedMesh_ = 0, shapedShapes_ = 0;  // versions
};

}  // namespace engine
