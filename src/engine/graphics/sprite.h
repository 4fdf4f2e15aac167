// Pictures cut from textures (sprite sheets), for the canvas and for the world.
#pragma once

#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"

namespace engine {

/// A rectangle of a texture. Every picture in content/ can be loaded as a sprite that shows all of
/// it. A .sprite file beside the picture adds settings, or cuts a rectangle from another texture:
///
///   widgets/panel.png      Load<Sprite>("widgets/panel")
///   widgets/panel.sprite   <Sprite border="12 12 12 12"/>
///   widgets/heart.sprite   <Sprite texture="widgets/icons" rectangle="32 0 16 16"/>
///
/// Made in code: std::make_shared<Sprite>(texture, vec4(32, 0, 16, 16)).
class Sprite : public Resource {
 public:
  static constexpr std::string_view Extensions = ".png .jpg .jpeg .sprite";

  Sprite() = default;
  /// Makes a sprite of `rectangle` (left, bottom, width, height in pixels) of the texture. A zero
  /// rectangle means the whole texture.
  explicit Sprite(std::shared_ptr<Texture> texture, vec4 rectangle = vec4(0),
                  vec2 pivot = vec2(0.5f), float pixelsPerUnit = 100);

  std::shared_ptr<Texture> texture;
  vec4 rectangle{0};          // left, bottom, width and height in pixels of the texture
  vec2 pivot{0.5f};           // the sprite's origin: 0..1 from the rectangle's lower left corner
  vec4 border{0};             // the nine-slice borders in pixels: left, bottom, right and top
  float pixelsPerUnit = 100;  // pixels per world unit; on a canvas, per 100 canvas units
  bool smooth = false;        // true: loading gives the texture linear filtering and clamped edges
  DESCRIBE(Sprite, void, texture, rectangle, pivot, border, pixelsPerUnit, smooth)

  /// The sprite's size in pixels.
  vec2 Size() const { return {rectangle.z, rectangle.w}; }
  /// The texture coordinates of the lower left and upper right corners.
  vec2 UvLow() const { return vec2(rectangle.x, rectangle.y) / TextureSize(); }
  vec2 UvHigh() const { return UvLow() + Size() / TextureSize(); }

 private:
  vec2 TextureSize() const { return {texture->Width(), texture->Height()}; }
};

template <>
std::shared_ptr<Sprite> Load<Sprite>(std::string_view path);

/// Shows a sprite in the world: <SpriteRenderer sprite="effects/heart" facesCamera="true"/>
class SpriteRenderer : public Renderer {
 public:
  std::shared_ptr<Sprite> sprite;
  Color color;
  bool flipX = false, flipY = false;
  bool facesCamera = false;
  DESCRIBE(SpriteRenderer, Renderer, sprite, color, flipX, flipY, facesCamera)

  Bounds WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  Mesh mesh_;
};

}  // namespace engine
