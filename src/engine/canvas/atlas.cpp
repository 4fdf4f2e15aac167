#include "engine/canvas/atlas.h"

#include "engine/core/loop.h"

namespace engine {

namespace {
/// Glyphs are stored in textures, the pages. These are a page's width and height in pixels, and the
/// largest number of pages.
constexpr int PageSize = 1024, MaxPages = 16;

struct HashKey {
  std::size_t operator()(const GlyphKey& key) const {
    std::uint64_t a = std::uint64_t(key.index) << 32 | std::uint64_t(key.pixels) << 16 | key.radius;
    std::uint64_t b = std::uint64_t(key.blur) << 16 | std::uint64_t(key.face) << 8 | key.shift;
    return std::hash<std::uint64_t>{}((a ^ b << 20) * 0x9E3779B97F4A7C15u >> 13);
  }
};

/// A horizontal strip of a page, which holds glyphs of about the same height.
struct Shelf {
  int page, bottom, height, used;  // `used` is the width that is taken
};
}  // namespace

struct AtlasPages {
  std::unordered_map<GlyphKey, Glyph, HashKey> glyphs;
  std::vector<std::shared_ptr<Texture>> pages;
  std::vector<Shelf> shelves;
  /// The height in pixels that is taken in the last page. At first there is no page, which counts
  /// as a full one.
  int top = PageSize;
  int clearCount = 0;

  /// Returns a shelf with enough free width, and adds a shelf or page if there is none.
  Shelf& FindRoom(int width, int height) {
    for (auto& shelf : shelves)
      if (height <= shelf.height && height * 4 >= shelf.height * 3 &&
          shelf.used + width <= PageSize)
        return shelf;
    height = std::min((height + 3) / 4 * 4, PageSize);
    if (top + height > PageSize) {
      auto page = std::make_shared<Texture>(PageSize, PageSize, Pixel{255, 255, 255, 0});
      page->filter = Texture::Filter::Smooth;
      page->edge = Texture::Edge::Clamp;
      page->mipmaps = false;
      pages.push_back(page);
      top = 0;
    }
    shelves.push_back({static_cast<int>(pages.size()) - 1, top, height, 0});
    top += height;
    return shelves.back();
  }

  void Draw(Glyph& glyph) {
    Coverage picture = Fonts::Draw(glyph.key);
    glyph.clearCount_ = clearCount;
    if (!picture.width || std::max(picture.width, picture.height) + 2 > PageSize) return;
    // A border of one free pixel keeps neighbouring glyphs from bleeding in.
    Shelf& shelf = FindRoom(picture.width + 2, picture.height + 2);
    int left = shelf.used + 1, bottom = shelf.bottom + 1;
    shelf.used += picture.width + 2;
    Texture& page = *pages[shelf.page];
    for (int y = 0; y < picture.height; ++y)
      for (int x = 0; x < picture.width; ++x)
        page.Set(left + x, bottom + y, {255, 255, 255, picture.alpha[y * picture.width + x]});
    glyph.corner = {picture.left, picture.bottom};
    glyph.size = {picture.width, picture.height};
    glyph.page_ = shelf.page;
    glyph.position_ = {left, bottom};
  }

  static AtlasPages& Get() {
    static AtlasPages pages;
    return pages;
  }
  Atlas::Spot SpotOf(const Glyph& glyph) {
    if (glyph.clearCount_ != clearCount) Draw(glyphs.at(glyph.key));
    return {glyph.page_, glyph.position_ / float{PageSize},
            (glyph.position_ + glyph.size) / float{PageSize}};
  }
};

const Glyph& Atlas::Find(const GlyphKey& key) {
  auto& atlas = AtlasPages::Get();
  auto [found, isNew] = atlas.glyphs.try_emplace(key);
  if (isNew) {
    found->second.key = key;
    atlas.Draw(found->second);
  }
  return found->second;
}

Atlas::Spot Atlas::SpotOf(const Glyph& glyph) { return AtlasPages::Get().SpotOf(glyph); }
const std::shared_ptr<Texture>& Atlas::Page(int page) { return AtlasPages::Get().pages[page]; }
int Atlas::ClearCount() { return AtlasPages::Get().clearCount; }

void Atlas::ClearIfFull() {
  auto& atlas = AtlasPages::Get();
  if (atlas.pages.size() <= MaxPages) return;
  atlas.pages.clear();
  atlas.shelves.clear();
  atlas.top = PageSize;
  ++atlas.clearCount;
}

}  // namespace engine
