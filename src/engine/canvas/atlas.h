// A texture atlas: pictures of letters and shapes, drawn when they are first needed and kept
// together in few textures, so that a screen full of text takes one call to the card.
#pragma once

#include <memory>

#include "engine/canvas/font.h"
#include "engine/graphics/texture.h"

namespace engine {

/// A picture in the atlas, white with its own alpha. It keeps its address for the whole run.
class Glyph {
 public:
  GlyphKey key;
  /// In pixels: the lower left corner, counted from the pen, and the size. Nothing is drawn for
  /// the size 0.
  vec2 corner{0}, size{0};

 private:
  friend struct AtlasPages;
  int page_ = 0, filling_ = -1;
  vec2 place_{0};
};

namespace Atlas {
const Glyph& Find(const GlyphKey& key);

/// Where a picture is now. Holds until the atlas is emptied.
struct Spot {
  int page;
  vec2 uvLow, uvHigh;
};
Spot SpotOf(const Glyph& glyph);
const std::shared_ptr<Texture>& Page(int page);

/// Throws all pictures away if they fill too many pages; those still needed are drawn again.
void Tidy();
/// Another number after each time that pictures were thrown away.
int Filling();
}  // namespace Atlas

}  // namespace engine
