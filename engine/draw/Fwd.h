#pragma once

namespace engine {

struct Pixel;
struct ShadeSubject;
struct Sprite;
struct View;
class Batch;
class Camera;
class Collider;
class Graphics;
class Image;
class Material;
class Mesh;
class Renderer;
class RenderTexture;
class SceneLight;
class Shader;
class SolidRenderer;
class Stage;
class Texture;
class Window;

}  // namespace engine
