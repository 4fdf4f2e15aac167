/*
 * Turns text into positioned glyphs, and glyphs into coverage pictures. `Shape` splits a text into
 * runs of one face, lets HarfBuzz shape each run, and appends glyph indices with advances and
 * offsets as fractions of the font size. `Draw` rasterises one glyph with FreeType, or a disc, and
 * blurs it if the key asks for that. Letters in both go through one Library, which opens the fonts
 * at its first use; the face number that `Shape` stores is the index that `DrawLetter` expects.
 * The Library's buffer, stroker and face sizes are reused, so calls must not overlap.
 */
#include "engine/canvas/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb.h>

#include <array>

#include "engine/core/log.h"

namespace engine::Fonts {

namespace {
struct Source {
  const char* file;  // a path relative to /usr/share/fonts/
  int index;         // the font's index in a file that holds several
  /// The radius of an outline that thickens the letters, as a fraction of the font size. It gives
  /// all fonts the same weight, and rounds the corners of the Chinese one.
  float pen;
};
/// A font, with alternatives. The first file that exists is used.
struct Family {
  const char* package;  // the Debian package of the preferred file
  std::vector<Source> regular, bold;
};
// These index `families` and each half of `Library::faces`, so their order must match the table
// below. It is also the order in which `Shape` searches the fonts for a character.
enum { Latin, Chinese, Symbols };
const std::array<Family, 3> families = {{
    {"fonts-quicksand",
     {{"truetype/quicksand/Quicksand-Bold.ttf", 0, 0.004f}},
     {{"truetype/quicksand/Quicksand-Bold.ttf", 0, 0.022f}}},
    {"fonts-noto-cjk",
     {{"opentype/noto/NotoSansCJK-Regular.ttc", 2, 0.012f},
      {"truetype/wqy/wqy-microhei.ttc", 0, 0.008f}},
     {{"opentype/noto/NotoSansCJK-Bold.ttc", 2, 0.008f},
      {"truetype/wqy/wqy-microhei.ttc", 0, 0.014f}}},
    {"fonts-dejavu-core",
     {{"truetype/dejavu/DejaVuSans-Bold.ttf", 0, 0}},
     {{"truetype/dejavu/DejaVuSans-Bold.ttf", 0, 0.01f}}},
}};

struct Face {
  FT_Face letters = nullptr;
  hb_font_t* shaper = nullptr;
  // `unitsPerSize` is the number of font units in one font size; dividing by it turns HarfBuzz's
  // positions into fractions of the size.
  float pen = 0, unitsPerSize = 1;

  bool Has(char32_t point) const { return letters && FT_Get_Char_Index(letters, point); }
};

struct Library {
  FT_Library library = nullptr;
  FT_Stroker stroker = nullptr;
  hb_buffer_t* buffer = hb_buffer_create();
  std::array<Face, 2 * families.size()> faces;  // the regular faces, then the bold ones

  Library() {
    if (FT_Init_FreeType(&library) || FT_Stroker_New(library, &stroker)) {
      Log::Error("No letters can be drawn: FreeType does not start");
      return;
    }
    bool any = false;
    for (std::size_t i = 0; i < families.size(); ++i) {
      bool preferred = Open(families[i].regular, faces[i]);
      Open(families[i].bold, faces[families.size() + i]);
      any |= faces[i].letters != nullptr;
      if (!preferred)
        Log::Warning("The font of the package ", families[i].package,
                     " is missing: its letters look different, or are missing too");
    }
    if (!any) Log::Error("There is no font at all: texts stay invisible");
  }

  /// Opens the first file that exists. Returns true if that is the preferred one.
  bool Open(const std::vector<Source>& sources, Face& out) {
    for (const auto& source : sources) {
      std::string file = std::string("/usr/share/fonts/") + source.file;
      // A nonzero result is an error, so the next alternative is tried. If all fail, `letters`
      // stays null, which marks the face as absent.
      if (FT_New_Face(library, file.c_str(), source.index, &out.letters)) continue;
      hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
      hb_face_t* tables = hb_face_create(blob, source.index);
      out.shaper = hb_font_create(tables);
      out.pen = source.pen;
      out.unitsPerSize = static_cast<float>(hb_face_get_upem(tables));
      // HarfBuzz counts references: the font keeps its face, and the face its blob, so only the
      // local references end here.
      hb_face_destroy(tables);
      hb_blob_destroy(blob);
      return &source == &sources.front();
    }
    return false;
  }
};
Library& Get() {
  static Library library;
  return library;
}

bool IsControl(char32_t point) { return point < 32 || (point >= 0x7F && point < 0xA0); }
bool IsChinese(char32_t point) {
  return (point >= 0x2E80 && point < 0xA000) || (point >= 0xF900 && point < 0xFB00) ||
         (point >= 0xFF00 && point < 0xFFF0) || (point >= 0x20000 && point < 0x40000);
}
/// True for quotes, dashes and dots, which Latin and Chinese texts draw differently.
bool IsShared(char32_t point) { return point >= 0x2010 && point <= 0x2027; }

/// Blurs a glyph with three passes of a box blur, which come close to a Gaussian.
void Blur(Coverage& picture, int radius) {
  // The picture grows by `radius` on each side to make room for the blur.
  Coverage out{picture.left - radius,
               picture.bottom - radius,
               picture.width + 2 * radius,
               picture.height + 2 * radius,
               {}};
  out.alpha.resize(out.width * out.height);
  for (int y = 0; y < picture.height; ++y)
    std::copy_n(&picture.alpha[y * picture.width], picture.width,
                &out.alpha[(y + radius) * out.width + radius]);
  std::vector<std::uint8_t> line;
  auto blurLine = [&](int start, int step, int count, int reach) {
    line.resize(count);
    for (int i = 0; i < count; ++i) line[i] = out.alpha[start + i * step];
    int sum = 0, span = 2 * reach + 1;
    for (int i = 0; i < std::min(reach, count); ++i) sum += line[i];
    for (int i = 0; i < count; ++i) {
      if (i + reach < count) sum += line[i + reach];
      if (i > reach) sum -= line[i - reach - 1];
      out.alpha[start + i * step] = static_cast<std::uint8_t>(sum / span);
    }
  };
  for (int pass = 0; pass < 3; ++pass) {
    // The three reaches add up to exactly `radius`, so nothing spreads past the new border: a
    // radius of 4 gives 1, 1 and 2.
    int reach = (radius + pass) / 3;
    for (int y = 0; y < out.height; ++y) blurLine(y * out.width, 1, out.width, reach);
    for (int x = 0; x < out.width; ++x) blurLine(x, out.width, out.height, reach);
  }
  picture = std::move(out);
}

Coverage DrawLetter(const GlyphKey& key) {
  Library& library = Get();
  Coverage picture;
  if (key.face >= library.faces.size()) return picture;
  const Face& face = library.faces[key.face];
  // Embedded bitmaps are refused because the stroker needs an outline. After an error the picture
  // stays empty, with a width of 0.
  if (!face.letters || FT_Set_Pixel_Sizes(face.letters, 0, key.pixels) ||
      FT_Load_Glyph(face.letters, key.index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING))
    return picture;
  FT_Glyph glyph;
  if (FT_Get_Glyph(face.letters->glyph, &glyph)) return picture;
  // FreeType measures in 1/64 pixel, and the key's radius counts quarter pixels: with a font pen
  // of 0, a radius of 8 gives 128, which is two pixels.
  auto pen = static_cast<FT_Fixed>(face.pen * key.pixels * 64 + key.radius * 16);
  if (pen > 0) {
    FT_Stroker_Set(library.stroker, pen, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Replaces the glyph by its outer border, so that the letter grows outwards and stays filled.
    FT_Glyph_StrokeBorder(&glyph, library.stroker, false, true);
  }
  FT_Vector shift{key.shift * 16, 0};
  // On success this frees the outline and makes `glyph` the bitmap; on failure `glyph` is still
  // the outline. Either way `FT_Done_Glyph` below frees what is left.
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true)) {
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    int width = drawn->bitmap.width, height = drawn->bitmap.rows;
    // FreeType gives the height of the top edge above the baseline: a top of 30 with 40 rows puts
    // the bottom at -10.
    picture = {drawn->left, drawn->top - height, width, height, {}};
    picture.alpha.resize(width * height);
    // The bitmap's first row is the top one, but a Coverage starts with the bottom row, so the
    // rows are copied in reverse. `pitch` can be larger than the width.
    for (int y = 0; y < height; ++y)
      std::copy_n(drawn->bitmap.buffer + (height - 1 - y) * drawn->bitmap.pitch, width,
                  picture.alpha.data() + y * width);
  }
  FT_Done_Glyph(glyph);
  return picture;
}

/// Draws a disc with the radius that the key contains.
Coverage DrawShape(const GlyphKey& key) {
  float radius = key.radius / 4.0f;
  int half = static_cast<int>(std::ceil(radius)) + 1;
  Coverage picture{-half, -half, 2 * half, 2 * half, {}};
  for (int y = -half; y < half; ++y)
    for (int x = -half; x < half; ++x) {
      // The distance from the pixel's centre to the rim, which becomes a ramp one pixel wide. For
      // a radius of 2, the pixel (1, 1) lies 2.12 from the middle, so its alpha is 255 * 0.38, or
      // 97.
      float edge = radius - glm::length(vec2(x, y) + 0.5f);
      picture.alpha.push_back(static_cast<std::uint8_t>(255 * Clamp01(edge + 0.5f) + 0.5f));
    }
  return picture;
}
}  // namespace

void Shape(std::u32string_view text, std::uint32_t first, bool bold, std::vector<Shaped>& out) {
  Library& library = Get();
  const Face* chain = &library.faces[bold ? families.size() : 0];
  // A single Chinese character switches the shared punctuation of the whole text to the Chinese
  // font.
  bool chinese = chain[Chinese].letters && std::any_of(text.begin(), text.end(), IsChinese);
  // Control characters, and characters that no font has, use the font of the character before them.
  auto faceOf = [&](char32_t point, int before) {
    if (chinese && IsShared(point)) return int{Chinese};
    if (IsControl(point)) return before;
    for (int i = 0; i < static_cast<int>(families.size()); ++i)
      if (chain[i].Has(point)) return i;
    return before;
  };

  int face = chain[Latin].letters ? Latin : chain[Chinese].letters ? Chinese : Symbols;
  if (!chain[face].letters) return;
  // Starting with the first character's own face keeps the first run from being empty.
  if (!text.empty()) face = faceOf(text[0], face);
  static std::vector<std::uint32_t> points;
  for (std::size_t begin = 0, end; begin < text.size(); begin = end) {
    int next = face;
    points.clear();
    for (end = begin; end < text.size(); ++end) {
      next = faceOf(text[end], face);
      if (next != face) break;
      constexpr char32_t invisible = 0x200B;
      // A control character becomes a zero-width space: nothing is drawn, but it keeps its place,
      // so that clusters still match positions in the text.
      points.push_back(IsControl(text[end]) ? invisible : text[end]);
    }
    hb_buffer_t* buffer = library.buffer;
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, points.data(), static_cast<int>(points.size()), 0,
                        static_cast<int>(points.size()));
    // The guess below fills in only what is unset, so the direction stays left to right whatever
    // the script is.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    // Without ligatures the caret can stand between any two letters.
    const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, 0, static_cast<unsigned>(-1)};
    hb_shape(chain[face].shaper, buffer, &noLigatures, 1);

    unsigned count;
    const auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const auto* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    float unit = 1 / chain[face].unitsPerSize;
    // The outline makes letters wider, but Chinese letters have enough room for it in their
    // squares.
    float extraWidth = face == Chinese ? 0 : 2 * chain[face].pen;
    for (unsigned i = 0; i < count; ++i) {
      float advance = positions[i].x_advance * unit;
      // After shaping, `codepoint` holds a glyph index, and `cluster` counts from the start of the
      // run: with `first` 100 and `begin` 5, cluster 2 is character 107. Marks without an advance
      // get no extra width either, so they stay on their letter. The last value is the index in
      // `faces`, such as 4 for bold Chinese.
      out.push_back({infos[i].codepoint,
                     first + static_cast<std::uint32_t>(begin) + infos[i].cluster,
                     advance > 0 ? advance + extraWidth : 0,
                     vec2(positions[i].x_offset, positions[i].y_offset) * unit,
                     static_cast<std::uint8_t>(chain + face - library.faces.data())});
    }
    // `next` is the face of the character that ended this run, so the next run holds at least that
    // character and the loop moves on.
    face = next;
  }
}

Coverage Draw(const GlyphKey& key) {
  Coverage picture = key.face == GlyphKey::Shape ? DrawShape(key) : DrawLetter(key);
  // The key's blur is in quarter pixels and is rounded up, so 5 gives a radius of 2. An empty
  // picture has no pixels to copy and stays empty.
  if (key.blur && picture.width) Blur(picture, (key.blur + 3) / 4);
  return picture;
}

}  // namespace engine::Fonts
