// A texture atlas for glyphs and shapes. They are rasterised when they are first needed and packed
// into few textures, so that a screen full of text takes one draw call.
#pragma once

#include <memory>

#include "engine/canvas/font.h"
#include "engine/graphics/texture.h"

namespace engine {

/// A picture in the atlas, white with its own alpha. It keeps its address for the whole run.
class Glyph {
 public:
  GlyphKey key;
  /// The glyph's lower left corner relative to the text's pen position, and its size, in pixels. A
  /// size of 0 draws nothing.
  vec2 corner{0}, size{0};

 private:
  friend struct AtlasPages;
  int page_ = 0, clearCount_ = -1;
  vec2 position_{0};  // the lower left corner within the page, in pixels
};

namespace Atlas {
const Glyph& Find(const GlyphKey& key);

/// A glyph's position in the atlas. It is valid until the atlas is cleared.
struct Spot {
  int page;
  vec2 uvLow, uvHigh;
};
Spot SpotOf(const Glyph& glyph);
const std::shared_ptr<Texture>& Page(int page);

/// Clears the atlas if it has too many pages. Glyphs that are still needed are rasterised again.
void ClearIfFull();
/// Counts how often the atlas was cleared. A cached Spot is stale once this number changes.
int ClearCount();
}  // namespace Atlas

}  // namespace engine
