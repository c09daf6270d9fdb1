#pragma once

namespace engine {

struct Rect;
struct Pixel;
class Image;
class Window;
class Graphics;
class Texture;
class RenderTexture;
class Sprite;
class Shader;
class Material;
class Mesh;
class Batch;

}  // namespace engine
