// 2D drawing of pictures, shapes and texts, batched into few draw calls.
//
//   Drawing look;                                     // kept by a widget, made when it changes
//   look.Rounded(area, 12, Color{1, 0.8f, 0.2f});
//   look.Text(textLayout, area.min, Color{1, 1, 1});
//
//   painter.Begin();                                  // each frame, within an Overlay
//   painter.Add(look, toPixels);
//   painter.End();
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/canvas/text_layout.h"
#include "engine/core/math.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/sprite.h"

namespace engine {

class Glyph;

/// Shows only a part of a picture, as for a progress bar or a countdown.
struct PictureFill {
  enum class Method { Horizontal, Vertical, Radial } method = Method::Horizontal;
  float amount = 1;       // the visible fraction of the picture, 0..1
  bool reversed = false;  // fills from the right, from the top, or counter-clockwise
  float start = 0;        // where a radial fill begins, in degrees clockwise from the top
  bool operator==(const PictureFill&) const = default;
};
DESCRIBE_ENUM_IN(PictureFill, Method, Horizontal, Vertical, Radial)

/// The outline and shadow that make text readable over the world. Lengths are in canvas units.
struct TextEffect {
  float outline = 0;  // the outline's width in canvas units; 0 for no outline
  Color outlineColor{0.1f, 0.12f, 0.2f, 1};
  float shadow = 0;  // the shadow's blur in canvas units; 0 for no shadow
  vec2 shadowOffset{0, -2};
  Color shadowColor{0, 0, 0, 0.6f};
  bool operator==(const TextEffect&) const = default;
};

/// The shapes that a widget consists of, in drawing order. Its y axis points up, and its units are
/// those that the caller wants.
class Drawing {
 public:
  /// Empties the drawing. `scale` is the pixels per unit for which round corners are rasterised.
  void Clear(float scale = 1);
  bool Empty() const { return quads_.empty(); }

  /// Stretches the whole picture over the area.
  void Image(const Sprite& picture, Rect area, Color color = {});
  /// Draws a nine-slice: the borders keep their size, and the rest is stretched between them. A
  /// pixel of the border takes 100 / pixelsPerUnit units, times `borderScale`.
  void Sliced(const Sprite& picture, Rect area, Color color = {}, float borderScale = 1);
  /// Tiles the picture at its own size from the lower left corner, and cuts the last tiles.
  void Tiled(const Sprite& picture, Rect area, Color color = {});
  void Filled(const Sprite& picture, Rect area, const PictureFill& fill, Color color = {});
  /// Stretches a whole texture, such as a camera's render target, over the area.
  void Image(std::shared_ptr<Texture> texture, Rect area, Color color = {});

  void Rectangle(Rect area, Color color) { Rectangle(area, color, color); }
  void Rectangle(Rect area, Color top, Color bottom);
  void Rounded(Rect area, float radius, Color color) { Rounded(area, radius, color, color); }
  void Rounded(Rect area, float radius, Color top, Color bottom);
  /// Draws a blurred rectangle with round corners, which fades out over `softness` units on both
  /// sides of the area's edge.
  void Shadow(Rect area, float radius, float softness, Color color);

  /// Draws a laid-out text. `corner` is the lower left corner of the area that it was laid out in.
  /// A drawing with text lands on whole pixels, unless it is turned or stretched.
  void Text(const TextLayout& text, vec2 corner, Color color, const TextEffect& effect = {});

  /// If set, the drawing's sprites and textures are drawn with this material; text and shapes
  /// aren't. It gets their texture unless it has its own. Its values may change at any time.
  std::shared_ptr<Material> material;

 private:
  friend class Painter;
  struct Corner {
    vec2 position, uv;
  };
  struct Quad {
    Corner corners[4];  // lower left, lower right, upper right, upper left
    Color top, bottom;
    int texture;         // an index into `textures_`, if there is no glyph
    const Glyph* glyph;  // if set, `uv` is relative to this glyph's picture
  };
  struct Source {
    int texture;
    const Glyph* glyph = nullptr;
  };
  /// The columns or rows of a nine-slice: their edges on the screen and in the texture.
  struct Cuts {
    float edges[4], uv[4];
  };

  Source Use(const std::shared_ptr<Texture>& texture);
  void Add(Rect area, vec2 uvLow, vec2 uvHigh, Color top, Color bottom, Source source);
  void AddNine(const Cuts& columns, const Cuts& rows, Color top, Color bottom, Source source);
  void AddRound(Rect area, float radius, float softness, Color top, Color bottom);
  void Changed();

  std::vector<Quad> quads_;
  std::vector<std::shared_ptr<Texture>> textures_;
  float scale_ = 1, textScale_ = 0;
  /// A stamp that changes with every edit and is unique among all drawings.
  std::uint64_t version_ = 0;
};

/// Draws a frame's drawings in the order they are added. If nothing has changed or moved since the
/// last frame, the batches are reused, which costs nearly nothing.
class Painter {
 public:
  static constexpr Rect Everywhere{vec2(-1e9f), vec2(1e9f)};

  void Begin() { added_ = 0; }
  /// Queues a drawing for this frame; it must live, unchanged, until End. `toPixels` transforms its
  /// units to pixels from the lower left corner. `tint` is multiplied into all colours; its alpha
  /// fades the drawing. Nothing is drawn outside of `clip`, which is in pixels.
  void Add(const Drawing& drawing, const mat4& toPixels, Color tint = {},
           const Rect& clip = Everywhere);
  void End();

  /// The number of draw calls in the last frame.
  int BatchCount() const { return batchCount_; }

 private:
  struct Entry {
    const Drawing* drawing;
    std::uint64_t version;
    mat4 toPixels;
    Color tint;
    Rect clip;
  };
  /// The geometry of one draw call.
  struct Batch {
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> own;
    Material material;
    Mesh mesh;
    std::vector<Rect> covered;  // the bounds of each drawing in the batch
  };

  void Collect();
  void Collect(const Entry& entry);
  Batch& FindBatch(const std::shared_ptr<Texture>& texture, const std::shared_ptr<Material>& own,
                   const Rect& area);

  std::vector<Entry> entries_;
  std::size_t added_ = 0;
  bool changed_ = true;
  int clearCount_ = -1;
  std::vector<std::unique_ptr<Batch>> batches_;  // the first `batchCount_` are in use
  int batchCount_ = 0;
};

}  // namespace engine
