#include "studio/paint/MakeupControl.h"

#include "engine/frame/World.h"
#include "studio/tools/Rays.h"

namespace studio {
namespace {

struct Ground {
  PavoMakeupPaintLayer layer;
  PavoRoleRendererID renderer;
  const char* property;
  bool useUV2;
  int width, height;
  Pixel clean;  // its colour is what thin edges of paint fade into
};
constexpr Pixel skin{198, 135, 124, 0};
constexpr Ground grounds[] = {
    {PavoMakeupPaintLayer::Head_Layer1, PavoRoleRendererID::Head, "_LayerTex1", false, 512, 512, skin},
    {PavoMakeupPaintLayer::Head_Layer2, PavoRoleRendererID::Head, "_LayerTex2", true, 512, 512, skin},
    {PavoMakeupPaintLayer::EyeLash, PavoRoleRendererID::Eyelash, "_MainTex", false, 480, 300, {}},
};

const Ground& Find(PavoMakeupPaintLayer layer) {
  return *std::ranges::find(grounds, layer, &Ground::layer);
}

}  // namespace

void PavoMakeupControl::Init(PavoRoleEntity& role) {
  Clear();
  role_ = role;
  for (const Ground& ground : grounds)
    if (auto* renderer = role.GetRenderer(ground.renderer))
      renderer->OwnMaterial()->SetTexture(
          ground.property, std::make_shared<Texture>(engine::Image(ground.width, ground.height, ground.clean)));
}

void PavoMakeupControl::Clear() {
  m_CurrControlExecutor = nullptr;
  m_ControlExecutorDic.clear();
}

void PavoMakeupControl::SetCategoryData(const PavoMakeupCategoryData& category) {
  auto* renderer = role_ ? role_->GetRenderer(Find(category.PaintLayer).renderer) : nullptr;
  if (!renderer) {
    m_CurrControlExecutor = nullptr;
    return;
  }
  m_CurrControlExecutor =
      &m_ControlExecutorDic.try_emplace(category.PaintLayer, *renderer, category.PaintLayer).first->second;
  engine::Assets& assets = *role_->GetWorld().assets;
  PavoMakeupPaintKit& kit = m_CurrControlExecutor->kit;
  kit.SetCurrentCanvasLayer(category.paintLayerId);
  kit.CurrentBrush = {.mask = assets.Load<Texture>("brush/brush"), .Size = glm::vec2(category.BrushSize)};
  kit.CurrentPaintMask = category.paintMaskPath ? assets.Load<Texture>(category.paintMaskPath) : nullptr;
  kit.CurrentPattern = {};
}

void PavoMakeupControl::SetItemData(const std::string& texturePath) {
  if (m_CurrControlExecutor)
    m_CurrControlExecutor->kit.CurrentPattern = {role_->GetWorld().assets->Load<Texture>(texturePath)};
}

bool PavoMakeupControl::OnPaint(glm::vec2 screen) {
  const bool met = m_CurrControlExecutor && m_CurrControlExecutor->OnPaint(screen);
  m_PaintValid |= met;
  return met;
}

bool PavoMakeupControl::OnPaintEnd() {
  if (m_CurrControlExecutor) m_CurrControlExecutor->kit.PaintEnd();
  return std::exchange(m_PaintValid, false);
}

void PavoMakeupControl::OnClear() {
  if (m_CurrControlExecutor) m_CurrControlExecutor->kit.ResetCurrentLayer();
}

// ---------------------------------------------------------------- one texture

PavoMakeupControl::PavoMakeupControlPaint::PavoMakeupControlPaint(SkinnedMeshRenderer& renderer,
                                                                  PavoMakeupPaintLayer layer)
    : kit(*renderer.OwnMaterial(), Find(layer).property),
      m_Renderer(renderer),
      m_MeshCollider(renderer.Object().Add<engine::MeshCollider>()),
      m_UseUV2(Find(layer).useUV2) {}

PavoMakeupControl::PavoMakeupControlPaint::~PavoMakeupControlPaint() {
  if (m_MeshCollider) m_MeshCollider->Destroy();
}

// She breathes, looks about and closes her eyes: the finger meets her face as it is now.
bool PavoMakeupControl::PavoMakeupControlPaint::OnPaint(glm::vec2 screen) {
  if (!m_Renderer || !m_MeshCollider) return false;
  m_MeshCollider->mesh = m_Renderer->Bake();
  const auto hit = m_MeshCollider->Cast(Camera::Main(m_Renderer->GetWorld())->ScreenRay(screen));
  if (hit) kit.Paint(m_UseUV2 ? hit->uv2 : hit->uv);
  return hit.has_value();
}

}  // namespace studio
