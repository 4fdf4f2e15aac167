/*
 * Loads sprites and draws them in the world as textured quads. Loading combines the settings of an
 * optional .sprite file with a picture and caches the result by path. Bounds and drawing both
 * start from `Extent`, so they agree on size, pivot and flips. The quad is rebuilt at each draw,
 * so changed fields show at once.
 */
#include "engine/graphics/sprite.h"

#include "engine/graphics/billboard.h"

namespace engine {

REGISTER_COMPONENT(SpriteRenderer)

Sprite::Sprite(std::shared_ptr<Texture> from, vec4 cut, vec2 pivot, float pixelsPerUnit)
    : texture(std::move(from)), rectangle(cut), pivot(pivot), pixelsPerUnit(pixelsPerUnit) {
  // Only width and height are tested, so (8, 8, 0, 0) also becomes the whole texture.
  if (texture && Size() == vec2(0)) rectangle = {0, 0, texture->Width(), texture->Height()};
}

template <>
std::shared_ptr<Sprite> Load<Sprite>(std::string_view path) {
  if (auto cached = Resources::Cached(typeid(Sprite), path))
    return std::static_pointer_cast<Sprite>(cached);
  Sprite read;
  std::string file = Resources::FileOf(path, ".sprite");
  if (!file.empty())
    if (auto record = ReadDataRecord<Sprite>(file)) read = *record;
  if (!read.texture) read.texture = Load<Texture>(path);
  // Nothing is cached on failure, so a later call tries again.
  if (!read.texture) return nullptr;
  auto sprite =
      std::make_shared<Sprite>(read.texture, read.rectangle, read.pivot, read.pixelsPerUnit);
  sprite->border = read.border;
  sprite->smooth = read.smooth;
  if (read.smooth) {
    read.texture->filter = Texture::Filter::Smooth;
    read.texture->edge = Texture::Edge::Clamp;
  }
  sprite->path = path;
  Resources::AddToCache(typeid(Sprite), path, sprite);
  return sprite;
}

namespace {
/// The sprite's rectangle in world units, relative to its pivot.
Bounds Extent(const Sprite& sprite, bool flipX, bool flipY) {
  vec2 size = sprite.Size() / sprite.pixelsPerUnit, low = -sprite.pivot * size, high = low + size;
  // Mirrors the span about the pivot: -1..3 becomes -3..1.
  if (flipX) low.x = -std::exchange(high.x, -low.x);
  if (flipY) low.y = -std::exchange(high.y, -low.y);
  return Bounds::Between(vec3(low, 0), vec3(high, 0));
}
}  // namespace

Bounds SpriteRenderer::WorldBounds() const {
  if (!sprite) return {};
  Bounds flat = Extent(*sprite, flipX, flipY);
  if (!facesCamera) return flat.Transformed(Owner().Matrix());
  // The quad turns with the camera, so a cube that reaches the corner farthest from the pivot has
  // to hold every rotation. Spans of -1..3 and -1..1 give the corner (3, 1) and, at scale 1, a
  // side of about 6.3.
  vec3 corner = (glm::abs(flat.center) + flat.size * 0.5f) * Owner().Scale();
  return {Owner().Position(), vec3(2 * glm::length(corner))};
}

void SpriteRenderer::Draw(const Camera& camera, DrawList& list) {
  if (!sprite) return;
  if (materials.empty()) materials = {PlainMaterial()};
  Material& material = OwnMaterial();
  material.texture = sprite->texture;

  Bounds extent = Extent(*sprite, flipX, flipY);
  vec3 low = extent.Min(), high = extent.Max();
  vec2 uvLow = sprite->UvLow(), uvHigh = sprite->UvHigh();
  // `Extent` only moves the quad; this swap mirrors the picture on it.
  if (flipX) std::swap(uvLow.x, uvHigh.x);
  if (flipY) std::swap(uvLow.y, uvHigh.y);
  SetQuadCount(mesh_, 1);
  mesh_.vertices = {{low, -Forward, uvLow, {}, color},
                    {{low.x, high.y, 0}, -Forward, {uvLow.x, uvHigh.y}, {}, color},
                    {high, -Forward, uvHigh, {}, color},
                    {{high.x, low.y, 0}, -Forward, {uvHigh.x, uvLow.y}, {}, color}};
  mesh_.Changed();

  mat4 matrix = Owner().Matrix();
  if (facesCamera) {
    Viewer viewer(camera);
    vec3 scale = Owner().Scale();
    // The columns are the camera's axes, so the owner's rotation drops out.
    matrix = {vec4(viewer.right * scale.x, 0), vec4(viewer.up * scale.y, 0),
              vec4(viewer.forward * scale.z, 0), vec4(Owner().Position(), 1)};
  }
  list.Add(mesh_, 0, material, matrix);
}

}  // namespace engine
