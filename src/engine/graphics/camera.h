// Cameras and what they draw into. Their air and light are in air.h.
#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/graphics/texture.h"

namespace engine {

class Material;
class Target;

class Camera : public Component {
 public:
  float fieldOfView = 60;      // the vertical angle of view, in degrees
  float orthographicSize = 0;  // half the view's height in world units; 0 for perspective
  float nearClip = 0.1f, farClip = 100;
  LayerMask layers = Layer::Everything;
  /// Cameras draw from the lowest order to the highest. From `AboveCanvas` on they draw over the
  /// interface, so that a model can be shown inside it.
  int order = 0;
  static constexpr int AboveCanvas = 100;
  vec4 area{0, 0, 1, 1};  // the viewport: left, bottom, width and height as fractions of the target
  enum class Clear { Sky, Color, Depth, Nothing } clear = Clear::Sky;
  Color background{0.53f, 0.8f, 0.98f, 1};
  std::shared_ptr<Material> sky;   // if set, it replaces the sky of the Air
  std::shared_ptr<Target> target;  // if set, the camera renders into it instead of the window

  /// The colour of a dense fog around the camera, as under water; alpha 0 turns it off. The alpha
  /// says how much of the sky it hides. Beyond the distance `sight` it hides everything else.
  Color haze{0, 0, 0, 0};
  float sight = 26;
  DESCRIBE(Camera, Component, fieldOfView, orthographicSize, nearClip, farClip, layers, order, area,
           clear, background, sky, haze, sight)

  /// Projects a point to pixels from the lower left corner; z is its depth along the view.
  vec3 ToScreen(vec3 world) const;
  /// The point of the world at a pixel, `depth` units away along the view.
  vec3 FromScreen(vec2 pixel, float depth) const;
  struct Ray {
    vec3 origin, direction;
  };
  Ray RayThrough(vec2 pixel) const;
  mat4 View() const;
  mat4 Projection() const;
  /// The viewport: left, bottom, width and height in pixels.
  vec4 PixelArea() const;
  /// While `kept` is true, the cameras that draw into the window below the UI render once more, and
  /// then that picture stays. It is rendered again only when the window is resized.
  static void KeepPicture(bool kept);
  /// Renders this camera at once, into its target or else the window's picture.
  void DrawNow();
  /// Raised after the camera has rendered. Listeners may draw on top (overlay.h).
  Event<> drawn;
};
DESCRIBE_ENUM_IN(Camera, Clear, Sky, Color, Depth, Nothing)

/// The graphics quality: 0 is fast (few lights per object), 1 good, and 2 adds ambient occlusion.
int Quality();
void SetQuality(int level);
/// Sets a global value that every shader can read, such as "_SSAO".
void SetShaderValue(const std::string& name, float value);

/// A render target with colour and depth. Materials and images can use it as a texture.
class Target {
 public:
  static std::shared_ptr<Target> Create(int width, int height) {
    return std::make_shared<Target>(width, height);
  }
  Target(int width, int height);

  int Width() const { return picture_->Width(); }
  int Height() const { return picture_->Height(); }
  /// The target's colour texture. Its pixels are only on the GPU; `Read` fetches them.
  std::shared_ptr<Texture> Picture() const { return picture_; }
  /// Reads the pixels back from the GPU.
  std::shared_ptr<Texture> Read() const;

  // Only rendering code calls the following.
  void Bind() const;
  void CopyTo(const Target& other) const;  // copies the colour to a target of the same size
  unsigned DepthGpuId() const { return depth_.Id(); }

 private:
  std::shared_ptr<Texture> picture_;
  mutable GpuObject depth_{GpuObject::Texture}, buffer_{GpuObject::Framebuffer};
};

/// The window's picture as it is drawn so far in this frame.
std::shared_ptr<Texture> ReadScreen();

}  // namespace engine
