#include "studio/tools/Materials.h"

#include "engine/device/Log.h"
#include "studio/tools/Shots.h"

namespace studio {

// ---------------------------------------------------------------- materials

void VXShaderUtil::SetupMaterialWithRenderingMode(Material& material, VXShaderRenderingMode mode, int renderQueue) {
  using engine::Blend;
  struct Way {
    const char* tag;
    Blend source, destination;
    int writesDepth, queue;
  };
  constexpr Way ways[] = {{"", Blend::One, Blend::Zero, 1, -1},
                          {"TransparentCutout", Blend::One, Blend::Zero, 1, 2450},
                          {"Transparent", Blend::SourceAlpha, Blend::OneMinusSourceAlpha, 0, 3000}};
  const Way& way = ways[static_cast<std::size_t>(mode)];
  material.tags["RenderType"] = way.tag;
  material.SetInt("_SrcBlend", static_cast<int>(way.source));
  material.SetInt("_DstBlend", static_cast<int>(way.destination));
  material.SetInt("_ZWrite", way.writesDepth);
  const auto turn = [&](const char* keyword, bool on) {
    on ? material.EnableKeyword(keyword) : material.DisableKeyword(keyword);
  };
  turn("_ALPHATEST_ON", mode == VXShaderRenderingMode::Cutout);
  turn("_ALPHABLEND_ON", mode == VXShaderRenderingMode::Transparent);
  material.SetQueue(renderQueue >= 0 ? renderQueue : way.queue);
}

std::vector<std::string_view> VXShaderUtil::GetEnabledSubNames(const Material& material, std::string_view group) {
  struct Row {
    std::string_view group, keyword;
    std::vector<std::string_view> names;
  };
  static const Row rows[] = {
      {"", "_ALPHATEST_ON", {"_Cutoff"}},
      {"_Specular", "_SPECULAR_ON", {"_SpecColor", "_Shininess"}},
      {"_Reflection", "_REFLECTION_ON", {"_ReflectColor", "_ReflectCube"}},
      {"_RimWrap", "_RIM_WRAP_ON", {"_RimColor", "_RimPower", "_WrapPower", "_LightPower"}},
      {"_Normalmap", "_NORMALMAP_ON", {"_BumpMap"}},
      {"_Toonmap", "_TOONMAP_ON", {"_ToonCube"}},
      {"_Discolor", "_DISCOLOR_HSL_BLEND", {"_Hue", "_Saturation", "_Lightness", "_MixingFactor"}},
      {"_Discolor",
       "_DISCOLOR_HUE_REPLACE",
       {"_HueColor", "_SaturMin", "_SaturRatio", "_SaturAdd", "_LightMax", "_LightRatio", "_LightAdd"}},
      {"_BottomLayer", "_BOTTOM_LAYER_ON", {"_BottomTex"}},
      {"_Decal", "_DECAL_LAYER_1", {"_DecalTex1", "_DecalTex1UV2"}},
      {"_Decal", "_DECAL_LAYER_2", {"_DecalTex1", "_DecalTex1UV2", "_DecalTex2", "_DecalTex2UV2"}},
      {"_Decal",
       "_DECAL_LAYER_3",
       {"_DecalTex1", "_DecalTex1UV2", "_DecalTex2", "_DecalTex2UV2", "_DecalTex3", "_DecalTex3UV2"}},
  };
  for (const Row& row : rows)
    if (row.group == group && material.IsKeywordEnabled(row.keyword)) return row.names;
  return {};
}

int PavoRenderQueue::Value() const {
  const bool isKnown = m_Queue == 1000 || m_Queue == 2450 || m_Queue == 3000 || m_Queue == 4000;
  return (isKnown ? m_Queue : 2000) + m_Offset;
}

void PavoRenderQueueSetter::Execute() {
  auto* renderer = m_TargetMaterial ? nullptr : Object().Get<engine::Renderer>();
  if (Material* material = renderer ? renderer->OwnMaterial() : m_TargetMaterial.get())
    material->SetQueue(m_TargetQueue.Value());
}

void PZShader::Set(const engine::Renderer& renderer, PZShaderType type) {
  constexpr std::pair<VXShaderRenderingMode, int> ways[] = {{VXShaderRenderingMode::Transparent, -1},
                                                            {VXShaderRenderingMode::Transparent, 3100},
                                                            {VXShaderRenderingMode::Cutout, -1}};
  const auto& [mode, queue] = ways[static_cast<std::size_t>(type)];
  if (!renderer.SharedMaterials().empty())
    VXShaderUtil::SetupMaterialWithRenderingMode(*renderer.SharedMaterials().front(), mode, queue);
}

void PZTool::SetColor(const SceneObject& object, const Color& color) {
  if (auto* renderer = object.Get<engine::Renderer>())
    for (const auto& material : renderer->OwnMaterials()) material->SetMainColor(color);
}

void PZTool::SetOpacity(const SceneObject& object, std::string_view colorName, float opacity) {
  if (auto* renderer = object.Get<engine::Renderer>())
    for (const auto& material : renderer->OwnMaterials())
      material->SetColor(colorName, material->GetColor(colorName).WithAlpha(opacity));
}

// ---------------------------------------------------------------- textures

std::shared_ptr<Texture> PavoTexture::CreateColorTexture(int width, int height, PixelFormat format,
                                                         const Color& color) {
  if (format != PixelFormat::Alpha8 && format != PixelFormat::Rgb24 && format != PixelFormat::Argb32) {
    engine::Error("PavoTexture->CreateColorTexture: texture format [{}] NOT supported.", static_cast<int>(format));
    return nullptr;
  }
  Texture::Options options;
  options.format = format;
  return std::make_shared<Texture>(Image(width, height, engine::ToPixel(color)), options);
}

void PavoTexture::BlendTextureColor(Texture& texture, const Color& color, PavoColorBlend::BlendAlgorithm* blend,
                                    float mixingFactor) {
  for (engine::Pixel& pixel : texture.Pixels().Pixels()) {
    const Color mixed = blend(engine::ToColor(pixel), color);
    pixel = engine::ToPixel({mixed.r * mixingFactor, mixed.g * mixingFactor, mixed.b * mixingFactor, mixed.a});
  }
}

std::optional<Image> TextureCompress::Size(const Image& source, int screenHeight) {
  const int wanted = screenHeight >= 1026 ? 512 : screenHeight / 2;
  const int shorter = std::min(source.Width(), source.Height());
  if (shorter < wanted) return std::nullopt;
  return PZShot::ScaleTexture(source, source.Width() * wanted / shorter, source.Height() * wanted / shorter);
}

Image TextureCompress::File(const Image& source, int kilobytes) {
  std::string bytes;
  for (int quality = 100; quality > 0; quality -= 5) {
    bytes = source.EncodeJpeg(quality);
    engine::Log("size now: {}", bytes.size() / 1000);
    if (static_cast<int>(bytes.size() / 1024) < kilobytes) break;
  }
  return Image::Decode(bytes);
}

}  // namespace studio
