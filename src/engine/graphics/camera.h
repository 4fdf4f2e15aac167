// Cameras and what they draw into. Their air and light are in air.h.
#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/graphics/texture.h"

namespace engine {

class Material;

/// A picture that is drawn by cameras instead of being loaded.
class Target;

class Camera : public Component {
 public:
  float fieldOfView = 60;      // degrees, from top to bottom
  float orthographicSize = 0;  // half the height in units; 0 for perspective
  float nearClip = 0.1f, farClip = 100;
  LayerMask layers = Layer::Everything;
  /// Cameras draw from the lowest order to the highest. From `AboveCanvas` on they draw over the
  /// interface, so that a model can be shown inside it.
  int order = 0;
  static constexpr int AboveCanvas = 100;
  vec4 area{0, 0, 1, 1};  // left, bottom, width, height as parts of the picture
  enum class Clear { Sky, Color, Depth, Nothing } clear = Clear::Sky;
  Color background{0.53f, 0.8f, 0.98f, 1};
  std::shared_ptr<Material> sky;   // instead of that of the air
  std::shared_ptr<Target> target;  // instead of the window

  /// What the eyes are in, such as water, if its alpha isn't 0: that says how much of the sky it
  /// hides. From `sight` on it hides everything else.
  Color haze{0, 0, 0, 0};
  float sight = 26;
  DESCRIBE(Camera, Component, fieldOfView, orthographicSize, nearClip, farClip, layers, order, area,
           clear, background, sky, haze, sight)

  /// Pixels from the lower left corner of the picture; z is the distance along the view.
  vec3 ToScreen(vec3 world) const;
  /// The point of the world at a pixel, `depth` units away along the view.
  vec3 FromScreen(vec2 pixel, float depth) const;
  struct Ray {
    vec3 origin, direction;
  };
  Ray RayThrough(vec2 pixel) const;
  mat4 View() const;
  mat4 Projection() const;
  /// Left, bottom, width and height in pixels.
  vec4 PixelArea() const;
  /// The cameras under the interface rest: what the window showed of them last stays there. It is
  /// drawn anew when the window changes its size.
  static void KeepPicture(bool kept);
  /// Draws now, into its target.
  void DrawNow();
  /// Runs when it has drawn. Listeners may add to its picture (overlay.h).
  Event<> drawn;
};
DESCRIBE_ENUM_IN(Camera, Clear, Sky, Color, Depth, Nothing)

/// 0 fast (few lights on each thing), 1 good, 2 beautiful (with ambient occlusion).
int Quality();
void SetQuality(int level);
/// Values that every shader can read, such as "_SSAO".
void SetShaderValue(const std::string& name, float value);

/// Colour and depth that cameras draw into; also a texture for materials and pictures.
class Target {
 public:
  static std::shared_ptr<Target> Create(int width, int height) {
    return std::make_shared<Target>(width, height);
  }
  Target(int width, int height);

  int Width() const { return picture_->Width(); }
  int Height() const { return picture_->Height(); }
  /// The texture that shows what was drawn last; its pixels are not read back.
  std::shared_ptr<Texture> Picture() const { return picture_; }
  /// Reads the pixels back.
  std::shared_ptr<Texture> Read() const;

  // For drawing code.
  void Bind() const;
  void CopyTo(const Target& other) const;  // of the same size
  unsigned DepthOnCard() const { return depth_.Id(); }

 private:
  std::shared_ptr<Texture> picture_;
  mutable OnCard depth_{OnCard::Texture}, buffer_{OnCard::Framebuffer};
};

/// The window's picture as it is drawn so far in this frame.
std::shared_ptr<Texture> ReadScreen();

}  // namespace engine
