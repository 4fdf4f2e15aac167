/*
 * Records pictures, shapes and texts as quads and turns a frame's worth of them into a few meshes.
 * A drawing stores its quads in its own units. A quad made from a glyph keeps only the glyph's
 * address and a relative uv, so its place in the atlas is looked up when the painter collects. For
 * each frame, the painter compares the drawings it is given with those of the frame before, slot
 * by slot. It rebuilds its batches only if something differs or the atlas was cleared, and then
 * draws them in order.
 */
#include "engine/canvas/painter.h"

#include <array>

#include "engine/canvas/atlas.h"
#include "engine/graphics/overlay.h"
#include "engine/graphics/window.h"

namespace engine {

namespace {
Color Between(Color a, Color b, float t) {
  vec4 c = glm::mix(vec4(a), vec4(b), t);
  return {c.r, c.g, c.b, c.a};
}
Color Times(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// Rounds to the nearest quarter pixel, so that nearly equal sizes share one glyph: 3.3 pixels give
// 13.7, which is cut to 13, or 3.25 pixels. Negative lengths become 0, and the upper limit of 1600
// stands for 400 pixels.
std::uint16_t Quarters(float pixels) {
  return static_cast<std::uint16_t>(std::clamp(pixels * 4 + 0.5f, 0.0f, 1600.0f));
}
}  // namespace

// The counter is shared by all drawings and starts at 1, so 0 remains the stamp of a drawing that
// was never edited. Because no two edits get the same stamp, Painter::Add can compare stamps
// alone. It notices even a new drawing that happens to lie at an old one's address.
void Drawing::Changed() {
  static std::uint64_t last = 0;
  version_ = ++last;
}

// The material is kept. A text scale of 0 means that there is no text, which keeps
// Painter::Collect from rounding the drawing's position.
void Drawing::Clear(float scale) {
  quads_.clear();
  textures_.clear();
  scale_ = scale;
  textScale_ = 0;
  Changed();
}

// Lists each texture once and returns its index. The glyph of the result stays null, which marks
// the quad as a picture.
Drawing::Source Drawing::Use(const std::shared_ptr<Texture>& texture) {
  auto known = std::find(textures_.begin(), textures_.end(), texture);
  if (known == textures_.end()) known = textures_.insert(known, texture);
  return {static_cast<int>(known - textures_.begin())};
}

// Adds one quad, or nothing if the area is empty; callers rely on this to drop parts without width
// or height. The corners run counter-clockwise from the lower left. Painter::Collect gives the
// first two the bottom colour and the others the top colour.
void Drawing::Add(Rect area, vec2 uvLow, vec2 uvHigh, Color top, Color bottom, Source source) {
  if (area.Empty()) return;
  quads_.push_back({{{area.min, uvLow},
                     {{area.max.x, area.min.y}, {uvHigh.x, uvLow.y}},
                     {area.max, uvHigh},
                     {{area.min.x, area.max.y}, {uvLow.x, uvHigh.y}}},
                    top,
                    bottom,
                    source.texture,
                    source.glyph});
  Changed();
}

// Splits the area into three by three quads. Each row gets its own part of the gradient, so that
// the colours run evenly over the whole height. With row edges at 0, 10, 90 and 100, the middle
// row goes from 10% to 90% of the way from bottom to top.
void Drawing::AddNine(const Cuts& columns, const Cuts& rows, Color top, Color bottom,
                      Source source) {
  // The lower bound avoids a division by zero if the rows have no height.
  float low = rows.edges[0], height = std::max(rows.edges[3] - low, 1e-6f);
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x)
      Add({{columns.edges[x], rows.edges[y]}, {columns.edges[x + 1], rows.edges[y + 1]}},
          {columns.uv[x], rows.uv[y]}, {columns.uv[x + 1], rows.uv[y + 1]},
          Between(bottom, top, (rows.edges[y + 1] - low) / height),
          Between(bottom, top, (rows.edges[y] - low) / height), source);
}

void Drawing::Image(const Sprite& picture, Rect area, Color color) {
  if (picture.texture)
    Add(area, picture.UvLow(), picture.UvHigh(), color, color, Use(picture.texture));
}

void Drawing::Image(std::shared_ptr<Texture> texture, Rect area, Color color) {
  if (texture) Add(area, vec2(0), vec2(1), color, color, Use(texture));
}

void Drawing::Sliced(const Sprite& picture, Rect area, Color color, float borderScale) {
  if (!picture.texture || area.Empty()) return;
  // Computes the cuts of one axis. The border holds the low sides of x and y first and then their
  // high sides, hence `axis + 2`.
  auto cut = [&](int axis) {
    float low = picture.border[axis], high = picture.border[axis + 2];
    float pixel = borderScale * 100 / picture.pixelsPerUnit, length = area.Size()[axis];
    // The size at which a pixel of the picture's borders is drawn. It is reduced if the two borders
    // would be longer than the area.
    if (low + high > 0) pixel = std::min(pixel, length / (low + high));
    // The cuts in the texture use the full border, even where it is drawn smaller. With borders of
    // 20 pixels each on an area 30 units long, a pixel shrinks from 1 unit to 0.75. Each border
    // then takes 15 units, and the middle part is empty and dropped by Add.
    float from = picture.UvLow()[axis], to = picture.UvHigh()[axis];
    float uv = (to - from) / picture.Size()[axis];
    return Cuts{{area.min[axis], area.min[axis] + low * pixel, area.max[axis] - high * pixel,
                 area.max[axis]},
                {from, from + low * uv, to - high * uv, to}};
  };
  AddNine(cut(0), cut(1), color, color, Use(picture.texture));
}

void Drawing::Tiled(const Sprite& picture, Rect area, Color color) {
  if (!picture.texture || area.Empty()) return;
  // The largest number of tiles in a row or column. If the area has room for more, the tiles are
  // enlarged.
  constexpr float maxTiles = 100;
  // A tile takes 100 / pixelsPerUnit units per pixel. An area 1000 units wide with tiles of 5
  // would need 200 of them, so they are widened to 10. Each axis is limited on its own.
  vec2 tile = glm::max(picture.Size() * (100 / picture.pixelsPerUnit), area.Size() / maxTiles);
  vec2 low = picture.UvLow(), high = picture.UvHigh();
  Source source = Use(picture.texture);
  // A picture that fills a repeating texture needs only one quad, whose uv runs beyond 1: an area
  // of 250 with tiles of 100 ends at 2.5. A part of a larger texture can't repeat in this way, and
  // gets a quad for each tile.
  if (low == vec2(0) && high == vec2(1) && picture.texture->edge == Texture::Edge::Repeat)
    return Add(area, low, area.Size() / tile, color, color, source);
  for (float y = area.min.y; y < area.max.y; y += tile.y)
    for (float x = area.min.x; x < area.max.x; x += tile.x) {
      // A tile that crosses the upper or right edge is cut, and its uv is shortened by the same
      // fraction, so the picture isn't squeezed.
      Rect visible = Rect{{x, y}, vec2(x, y) + tile}.GetOverlappingRect(area);
      Add(visible, low, low + (high - low) * visible.Size() / tile, color, color, source);
    }
}

void Drawing::Filled(const Sprite& picture, Rect area, const PictureFill& fill, Color color) {
  float amount = Clamp01(fill.amount);
  if (!picture.texture || area.Empty() || amount <= 0) return;
  if (amount >= 1) return Image(picture, area, color);
  Source source = Use(picture.texture);
  // Maps a point of the picture, given in fractions of its size, to both its position and its uv.
  // Since both use the same fractions, a partial fill crops the picture instead of squeezing it.
  auto at = [&](vec2 fractions) {
    return Corner{glm::mix(area.min, area.max, fractions),
                  glm::mix(picture.UvLow(), picture.UvHigh(), fractions)};
  };
  if (fill.method != PictureFill::Method::Radial) {
    int axis = fill.method == PictureFill::Method::Horizontal ? 0 : 1;
    // Moves one end of the range along the axis: an amount of 0.3 shows 0 to 0.3, or 0.7 to 1 if
    // it is reversed.
    vec2 low{0}, high{1};
    (fill.reversed ? low : high)[axis] = fill.reversed ? 1 - amount : amount;
    Corner from = at(low), to = at(high);
    return Add({from.position, to.position}, from.uv, to.uv, color, color, source);
  }
  // A fan of triangles around the centre, each of which ends at the next corner of the picture.
  auto edge = [&](float degrees) {
    // Sine and cosine are swapped compared to the usual order, so that 0 degrees point up and
    // angles grow clockwise. Dividing by the longer component moves the point from the circle to
    // the edge of a square: 45 degrees give the corner (1, 1), and 90 degrees give (1, 0.5).
    vec2 direction{std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees))};
    return at(direction / std::max(std::abs(direction.x), std::abs(direction.y)) * 0.5f + 0.5f);
  };
  // A reversed fill covers the angles before the start, but is still traversed clockwise: a
  // quarter from 0 runs from -90 to 0.
  float begin = fill.reversed ? fill.start - 360 * amount : fill.start;
  for (float end = begin + 360 * amount; begin < end;) {
    // The corners lie at 45 degrees plus multiples of 90. From 0 the next one is 45, and from 45
    // it is 135, because the 1 is added before rounding down. Without a stop at each corner, a
    // triangle would cut the corner off.
    float next = std::min(end, std::floor((begin + 45) / 90 + 1) * 90 - 45);
    // With very large angles, rounding could keep `next` from advancing, and the loop would not
    // end.
    if (next <= begin) break;
    Corner last = edge(next);
    // The triangle is stored as a quad whose last corner repeats the centre, so its second
    // triangle has no area. It bypasses Add, which takes only rectangles, and therefore the stamp
    // is renewed after the loop.
    quads_.push_back(
        {{at(vec2(0.5f)), last, edge(begin), at(vec2(0.5f))}, color, color, source.texture, {}});
    begin = next;
  }
  Changed();
}

void Drawing::AddRound(Rect area, float radius, float softness, Color top, Color bottom) {
  if (area.Empty()) return;
  vec2 size = area.Size();
  // A radius of more than half the shorter side would make opposite corners overlap.
  radius = std::min({std::max(radius, 0.0f), size.x / 2, size.y / 2});
  GlyphKey key{.radius = Quarters(radius * scale_),
               .blur = Quarters(softness * scale_),
               .face = GlyphKey::Shape};
  // Below half a pixel, a round corner without blur can't be told from a sharp one, so the single
  // quad of Rectangle replaces nine.
  if (key.radius < 2 && !key.blur) return Rectangle(area, top, bottom);
  const Glyph& disc = Atlas::Find(key);
  // The corners are the quarters of a disc, whose middle lines are stretched to fill the room
  // between them. The disc's blurred edge extends beyond the area.
  float inside = key.radius / 4.0f / scale_, beyond = disc.size.x / 2 / scale_ - inside;
  auto cut = [&](int axis) {
    return Cuts{{area.min[axis] - beyond, area.min[axis] + inside, area.max[axis] - inside,
                 area.max[axis] + beyond},
                {0, 0.5f, 0.5f, 1}};
  };
  AddNine(cut(0), cut(1), top, bottom, {0, &disc});
}

// All corners sample the middle of a small disc, so the whole area gets one even value. As its
// source is a glyph like those of letters and round shapes, a rectangle can share a batch with
// them if they are on the same atlas page.
void Drawing::Rectangle(Rect area, Color top, Color bottom) {
  constexpr GlyphKey dot{.radius = 16, .face = GlyphKey::Shape};
  Add(area, vec2(0.5f), vec2(0.5f), top, bottom, {0, &Atlas::Find(dot)});
}

void Drawing::Rounded(Rect area, float radius, Color top, Color bottom) {
  AddRound(area, radius, 0, top, bottom);
}

void Drawing::Shadow(Rect area, float radius, float softness, Color color) {
  // If the disc were small compared to its blur, the shadow would be too faint.
  AddRound(area, std::max(radius, softness * 1.5f), softness, color, color);
}

// Draws the shadows of all letters first, then all outlines, and then the letters, so that no
// letter is covered by its neighbour's outline. The layout's pens and glyph sizes are in pixels,
// so positions are computed in pixels and divided by the scale at the end.
void Drawing::Text(const TextLayout& text, vec2 corner, Color color, const TextEffect& effect) {
  const float scale = text.Scale();
  // Painter::Collect compares this with the transform's scale to find out if a pixel of the layout
  // is a pixel on the screen.
  textScale_ = scale;
  corner = glm::round(corner * scale);
  auto draw = [&](vec2 offset, std::uint16_t radius, std::uint16_t blur, const Color* own) {
    for (const auto& letter : text.Letters()) {
      // The outline and the shadow are glyphs of their own: the same letter with another radius
      // and blur.
      GlyphKey key = letter.glyph;
      key.radius = radius;
      key.blur = blur;
      const Glyph& glyph = Atlas::Find(key);
      vec2 position = corner + letter.pen + glyph.corner + offset;
      Color shown = own ? *own : letter.colored ? letter.color : color;
      // A tag sets the colour of its letters, but the text's alpha applies to them, too.
      if (!own && letter.colored) shown.a *= color.a;
      Add({position / scale, (position + glyph.size) / scale}, vec2(0), vec2(1), shown, shown,
          {0, &glyph});
    }
  };
  // The shadow uses the outline's radius, too, so it matches the outlined letter. Its blur is at
  // least one quarter pixel, because a tiny value such as 0.05 pixels would be rounded to 0 and
  // give a sharp copy.
  std::uint16_t outline = Quarters(effect.outline * scale);
  if (effect.shadow > 0)
    draw(glm::round(effect.shadowOffset * scale), outline,
         std::max<std::uint16_t>(Quarters(effect.shadow * scale), 1), &effect.shadowColor);
  if (outline) draw(vec2(0), outline, 0, &effect.outlineColor);
  draw(vec2(0), 0, 0, nullptr);
}

// Overwrites the entry that had the same position in the last frame and notes whether it differs.
// A single difference, or another order of drawings, makes End rebuild all batches.
void Painter::Add(const Drawing& drawing, const mat4& toPixels, Color tint, const Rect& clip) {
  Entry entry{&drawing, drawing.version_, toPixels, tint, clip};
  if (added_ < entries_.size()) {
    Entry& last = entries_[added_];
    changed_ |= last.version != entry.version || last.toPixels != toPixels || last.tint != tint ||
                last.clip != clip;
    last = entry;
  } else {
    entries_.push_back(entry);
    changed_ = true;
  }
  ++added_;
}

void Painter::End() {
  // Fewer drawings than in the last frame are a change, too, though each one that was added may be
  // equal to its predecessor.
  changed_ |= added_ != entries_.size();
  entries_.resize(added_);
  // This must come before the comparison of the clear counts: clearing gives up the glyphs'
  // places, and the uvs in the old batches would then point at the wrong spots.
  Atlas::ClearIfFull();
  if (changed_ || clearCount_ != Atlas::ClearCount()) Collect();
  if (!Window::IsOpen()) return;
  mat4 toClip = PixelsToClip();
  for (int i = 0; i < batchCount_; ++i) {
    Batch& batch = *batches_[i];
    // The material is copied in every frame, because game code may change its values.
    if (batch.own) batch.material = *batch.own;
    // Applies to the painter's own material and to a custom one that has no texture.
    if (!batch.material.texture) batch.material.texture = batch.texture;
    // Without the depth test, the order of the batches alone decides what is on top. Both sides
    // are drawn because a transform that mirrors a drawing turns its triangles around.
    batch.material.depth = false;
    batch.material.twoSided = true;
    DrawNow(batch.mesh, 0, batch.material, toClip);
  }
}

void Painter::Collect() {
  changed_ = false;
  clearCount_ = Atlas::ClearCount();
  // The batches stay allocated, and FindBatch takes them again from the first one on.
  batchCount_ = 0;
  for (const auto& entry : entries_) Collect(entry);
  for (int i = 0; i < batchCount_; ++i) batches_[i]->mesh.Changed();
}

// Looks from the last batch backwards for one with the same texture and material. For example, a
// second icon joins the first icon's batch although a label was drawn in between, unless the icon
// overlaps the label: it would then be drawn beneath it, so a new batch is begun. The match is
// tested before the overlap, because quads within one batch are drawn in the order they were
// added.
Painter::Batch& Painter::FindBatch(const std::shared_ptr<Texture>& texture,
                                   const std::shared_ptr<Material>& own, const Rect& area) {
  // An earlier batch can be reused if no later batch has drawn anything that this area overlaps.
  for (int i = batchCount_ - 1; i >= 0; --i) {
    Batch& batch = *batches_[i];
    if (batch.texture == texture && batch.own == own) {
      batch.covered.push_back(area);
      return batch;
    }
    if (std::any_of(batch.covered.begin(), batch.covered.end(),
                    [&](const Rect& other) { return !other.GetOverlappingRect(area).Empty(); }))
      break;
  }
  // Batches are held by pointers, so references to them stay valid when the list grows.
  if (batchCount_ == static_cast<int>(batches_.size()))
    batches_.push_back(std::make_unique<Batch>());
  Batch& batch = *batches_[batchCount_++];
  batch.texture = texture;
  batch.own = own;
  batch.material = {};
  batch.material.shader = "canvas";
  batch.material.surface = Surface::Blended;
  batch.mesh.vertices.clear();
  batch.mesh.triangles[0].clear();
  batch.covered.assign(1, area);
  return batch;
}

namespace {
/// A vertex of a polygon that is clipped before it is added to a batch.
struct Point {
  vec2 position, uv;
  Color color;
};
/// A clipped quad. It has up to eight corners, because each side of the clip rectangle can add one.
struct Polygon {
  std::array<Point, 8> points;
  int count;
};

// Adds a convex polygon as a fan around its first corner: four corners give the triangles 0, 1, 2
// and 0, 2, 3. Fewer than three corners give no triangle.
void Emit(const Point* points, int count, Mesh& mesh) {
  auto first = static_cast<std::uint32_t>(mesh.vertices.size());
  for (int i = 0; i < count; ++i)
    mesh.vertices.push_back(
        {vec3(points[i].position, 0), {0, 0, -1}, points[i].uv, vec2(0), points[i].color});
  for (int i = 2; i < count; ++i)
    for (int corner : {0, i - 1, i}) mesh.triangles[0].push_back(first + corner);
}

/// Clips a polygon at the position `limit` on an axis. With `side` 1 the lower part remains, and
/// with -1 the upper one.
void ClipAt(Polygon& shape, int axis, float limit, float side) {
  // Walks along the edges, keeps each corner that is inside, and adds a point wherever an edge
  // crosses the limit. The result is collected apart, since each edge still needs the old corners.
  Polygon out{{}, 0};
  for (int i = 0; i < shape.count; ++i) {
    const Point &a = shape.points[i], &b = shape.points[(i + 1) % shape.count];
    float outsideA = (a.position[axis] - limit) * side,
          outsideB = (b.position[axis] - limit) * side;
    if (outsideA <= 0) out.points[out.count++] = a;
    // A corner exactly on the limit is already kept above. Strict comparisons keep it from being
    // added a second time as a crossing, which could exceed the eight points.
    if ((outsideA < 0 && outsideB > 0) || (outsideA > 0 && outsideB < 0)) {
      // The distances have opposite signs, so this is the fraction of the way from a to b: with -2
      // and 6 it is 0.25.
      float t = outsideA / (outsideA - outsideB);
      out.points[out.count++] = {glm::mix(a.position, b.position, t), glm::mix(a.uv, b.uv, t),
                                 Between(a.color, b.color, t)};
    }
  }
  shape = out;
}
}  // namespace

// Adds a drawing's quads to the batches in runs of successive quads with the same texture. Each
// run needs only one search for a batch and one test against the clip rectangle.
void Painter::Collect(const Entry& entry) {
  if (entry.tint.a <= 0 || entry.clip.Empty()) return;
  const Drawing& drawing = *entry.drawing;
  const vec2 right = entry.toPixels[0], up = entry.toPixels[1];
  vec2 origin = entry.toPixels[3];
  // A text that is neither scaled nor rotated is moved to whole pixels, so that its letters stay
  // sharp. The tolerance allows for rounding errors.
  constexpr float tolerance = 1e-4f;
  if (std::abs(right.x - drawing.textScale_) < tolerance && std::abs(right.y) < tolerance &&
      std::abs(up.y - drawing.textScale_) < tolerance)
    origin = glm::round(origin);
  auto toPixels = [&](vec2 p) { return origin + right * p.x + up * p.y; };

  const auto& quads = drawing.quads_;
  auto textureOf = [&](const Drawing::Quad& quad) -> const std::shared_ptr<Texture>& {
    return quad.glyph ? Atlas::Page(Atlas::SpotOf(*quad.glyph).page)
                      : drawing.textures_[quad.texture];
  };
  for (std::size_t begin = 0, end; begin < quads.size(); begin = end) {
    const std::shared_ptr<Texture> texture = textureOf(quads[begin]);
    const bool picture = !quads[begin].glyph;
    // The bounds start inverted, so that the first corner replaces both ends.
    Rect area{vec2(1e9f), vec2(-1e9f)};
    for (end = begin; end < quads.size() && textureOf(quads[end]) == texture; ++end)
      for (const auto& corner : quads[end].corners) {
        vec2 pixel = toPixels(corner.position);
        area = {glm::min(area.min, pixel), glm::max(area.max, pixel)};
      }
    // If the clip rectangle cuts nothing off the run's bounds, none of its quads needs clipping.
    const bool whole = entry.clip.GetOverlappingRect(area) == area;
    // Only the visible part counts as covered in the batch. A run that is out of sight is skipped
    // before FindBatch, so it can't open an empty batch.
    area = area.GetOverlappingRect(entry.clip);
    if (area.Empty()) continue;

    Mesh& mesh = FindBatch(texture, picture ? drawing.material : nullptr, area).mesh;
    for (std::size_t i = begin; i < end; ++i) {
      const auto& quad = quads[i];
      Color top = Times(quad.top, entry.tint), bottom = Times(quad.bottom, entry.tint);
      vec2 uvLow{0}, uvSize{1};
      // A glyph's uv is relative to its own picture and is mapped to its spot on the page: for a
      // spot from 0.25 to 0.5, a uv of 0.5 becomes 0.375.
      if (quad.glyph) {
        auto spot = Atlas::SpotOf(*quad.glyph);
        uvLow = spot.uvLow;
        uvSize = spot.uvHigh - spot.uvLow;
      }
      auto point = [&](int i) {
        const auto& corner = quad.corners[i];
        return Point{toPixels(corner.position), uvLow + uvSize * corner.uv, i < 2 ? bottom : top};
      };
      const Point points[] = {point(0), point(1), point(2), point(3)};
      if (whole) {
        Emit(points, 4, mesh);
        continue;
      }
      Polygon shape{{}, 4};
      std::copy_n(points, 4, shape.points.begin());
      // Cuts at all four sides in turn. A quad that lies outside ends up without corners, and Emit
      // adds nothing for it.
      for (int axis : {0, 1}) {
        ClipAt(shape, axis, entry.clip.min[axis], -1);
        ClipAt(shape, axis, entry.clip.max[axis], 1);
      }
      Emit(shape.points.data(), shape.count, mesh);
    }
  }
}

}  // namespace engine
