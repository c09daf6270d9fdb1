// A person's body: one skeleton that carries head, hair and clothes, each on and off within the call. She wears
// whatever she is told; the rules are in PavoRoleDress.
#pragma once

#include <list>

#include "engine/animate/Animator.h"
#include "engine/draw/SolidRenderer.h"
#include "studio/wardrobe/Catalogue.h"

namespace studio {

using engine::Color;
using engine::Material;
using engine::SkinnedMeshRenderer;

// A worn item, with the renderers that it brought.
struct PavoDressItemModelSet {
  const PavoDressItemHolder* ItemHolder;
  std::vector<Ref<SceneObject>> models;
  std::vector<Ref<SkinnedMeshRenderer>> ItemRenderers;

  void SetActive(bool active) const;
};

// Its models below the parent, in the colours that the catalogue gives them.
std::vector<Ref<SceneObject>> LoadItemModels(const PavoDressItemHolder& item, SceneObject& parent);

class Figure final : public Component {
 public:
  bool Begin(const PavoDressItemHolder& skeleton);  // once, before all else; false when there is no such model

  void PutOn(const PavoDressItemHolder& item);
  void TakeOff(const PavoDressItemHolder& item);
  void Fit();  // after every change: heels, skirt, lining, and what covers what
  const std::list<PavoDressItemModelSet>& Worn() const { return worn_; }
  const PavoDressItemModelSet* Find(std::string_view itemId) const;  // null when she does not wear it

  void SetFace(const std::string& name);               // another person's, such as "head_alma"
  void SetShape(std::string_view name, float weight);  // of her face, 0 to 1
  void SetSkin(const Color& color);
  void SetHairColor(const std::string& material);  // hair that she puts on later takes it, too
  void SetTexture(std::string_view renderer, std::string_view property, const std::string& texture);  // empty: none

  // Null where she has none of that name.
  SkinnedMeshRenderer* Renderer(std::string_view name) const;
  SceneObject* Bone(std::string_view name) const { return skeleton_ ? skeleton_->FindNamed(name) : nullptr; }
  void Bind(SceneObject& model) const;  // lets a garment that hangs elsewhere move with her
  engine::Animator& Mover() const { return *skeleton_->Get<engine::Animator>(); }

 private:
  void Dye(const PavoDressItemModelSet& hair) const;

  Ref<SceneObject> skeleton_;
  std::list<PavoDressItemModelSet> worn_;
  std::shared_ptr<Material> dye_;
};

}  // namespace studio
