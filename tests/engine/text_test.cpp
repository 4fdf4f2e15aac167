/*
 * Checks the conversions between UTF-8 and UTF-16, and then how a text is laid out in lines. The
 * layout tests share a fixture with a style, which has to be changed before the text is set again
 * to have an effect. They then ask the layout for carets, letters and sizes. Positions in a text
 * are byte offsets, and y grows upwards, so a later line lies at a smaller y.
 */
#include <random>

#include "engine/canvas/text_layout.h"
#include "engine/core/utf.h"
#include "tests/engine/fixture.h"

namespace {
using namespace engine;
using std::string;

TEST(Utf, EveryUtf16UnitSurvivesConversionToUtf8AndBack) {
  std::u16string all;
  // The counter is an int because a char16_t would wrap to 0 and never reach 0x10000. Counting up
  // puts 0xDBFF right before 0xDC00, which makes one valid pair; the other surrogates of this loop
  // stand alone.
  for (int unit = 0; unit < 0x10000; ++unit) all += static_cast<char16_t>(unit);
  all += u"\xDC00\xD800\xD83D\xDE00\xD83D";  // surrogates in the wrong order, a valid pair, and a
                                             // lone one
  string text = Utf::To8(all);
  EXPECT_EQ(Utf::To16(text), all);
  EXPECT_EQ(Utf::Length16(text), all.size());
}

TEST(Utf, InvalidBytesReadAsTheReplacementCharacter) {
  // One replacement stands for one bad byte, not for a whole broken sequence: E4 BD lacks its
  // third byte and gives two, and the bracket after it is kept.
  const std::pair<string, std::u16string> cases[] = {
      {"\x80", u"\xFFFD"},
      {"a\xC3", u"a\xFFFD"},
      {"\xC0\xAF", u"\xFFFD\xFFFD"},                      // an overlong encoding
      {"\xF4\x90\x80\x80", u"\xFFFD\xFFFD\xFFFD\xFFFD"},  // beyond the last code point
      {"\xE4\xBD(", u"\xFFFD\xFFFD("},
  };
  for (const auto& [bytes, units] : cases) EXPECT_EQ(Utf::To16(bytes), units);
}

TEST(Utf, PreviousAndNextStopAtTheSameCharacters) {
  string text = "a\xC3\xA9\xE4\xBD\xA0\xF0\x9F\x98\x80\xFF\x80z";
  std::vector<std::size_t> forth, back;
  for (std::size_t at = 0; at < text.size(); Utf::Next(text, at)) forth.push_back(at);
  // Stores a start after stepping back to it, so 0 is included and the end of the text is not,
  // just as in the forward list.
  for (std::size_t at = text.size(); at > 0;) back.push_back(at = Utf::Previous(text, at));
  std::reverse(back.begin(), back.end());
  EXPECT_EQ(back, forth);
}

struct Text : EngineTest {
  TextStyle style{.size = 20, .align = TextAlign::UpperLeft};
  TextLayout layout;

  void Set(const string& text, vec2 area = {0, 0}) {
    shown = text;
    layout.Set(text, style, area);
  }
  /// The text with a | at the start of each new line.
  string Lines() const {
    // The first character sets the height to compare with and so gets no bar. An empty last line
    // gets none either, as no character stands on it.
    string out;
    float foot = layout.CaretAt(0).foot.y;
    for (std::size_t at = 0; at < shown.size();) {
      std::size_t begin = at;
      Utf::Next(shown, at);
      float here = layout.CaretAt(begin).foot.y;
      if (here < foot) out += '|';
      foot = here;
      out += shown.substr(begin, at - begin);
    }
    return out;
  }
  string shown;
};

// A blank stays at the end of its line, a long word is cut between letters, and a number isn't cut
// at its point. An opening quote moves down with the letter after it.
TEST_F(Text, BreaksLinesByTheRulesOfEachLanguage) {
  struct {
    string text;
    float letters;  // the width of the area, in font sizes
    string lines;
  } cases[] = {
      {"one two three", 4, "one two |three"},
      {"one\ntwo\n", 9, "one\n|two\n"},
      {"incomprehensible", 4, "incompr|ehensibl|e"},
      {"我们一起去钓鱼", 4, "我们一起|去钓鱼"},
      {"我们去钓，好吗", 4, "我们去|钓，好吗"},  // a Chinese line never starts with a comma
      {"去“钓鱼”吧", 2, "去|“钓|鱼”|吧"},
      {"3.14 4.5", 2.4f, "3.14 |4.5"},
  };
  for (const auto& c : cases) {
    Set(c.text, {c.letters * style.size, 500});
    EXPECT_EQ(Lines(), c.lines);
  }
}

TEST_F(Text, FitsIntoItsMeasuredSize) {
  for (string text : {"Settings and more", "设置 128 stars!", "a\nlonger line\n\nb"})
    for (float scale : {0.703f, 1.0f, 1.37f}) {
      // The measured size becomes the area without a margin, so a rounding difference between
      // measuring and layout would wrap or shorten a line. The last text has 3 newlines and must
      // take exactly 4 lines.
      vec2 room = MeasureText(text, style, scale);
      int lines = 1 + static_cast<int>(std::count(text.begin(), text.end(), '\n'));
      style.overflow = TextOverflow::Ellipsis;
      layout.Set(text, style, room, scale);
      EXPECT_EQ(layout.LineCount(), lines) << text;
      EXPECT_FALSE(layout.Shortened()) << text;
    }
}

TEST_F(Text, AppliesKnownTagsAndShowsUnknownOnes) {
  Set("<b>a</b><color=#FF0000>b</color><size=40>c</size>");
  ASSERT_EQ(layout.Letters().size(), 3u);
  auto letters = layout.Letters();
  EXPECT_NE(letters[0].glyph.face, letters[1].glyph.face);
  EXPECT_TRUE(letters[1].colored);
  EXPECT_EQ(letters[1].color, (Color{1, 0, 0, 1}));
  EXPECT_FALSE(letters[2].colored);
  EXPECT_EQ(letters[2].glyph.pixels, 40);

  // A closing tag without its opening one counts as text, as do a colour name and a negative size.
  // The texts are ASCII, so bytes and letters are equal in number.
  for (string text : {"1<2>1", "<i>x", "</b>", "<color=red>", "<size=-3>", "<b"}) {
    Set(text);
    EXPECT_EQ(layout.Letters().size(), text.size()) << text;
  }
  style.tags = false;
  Set("<b>a</b>");
  EXPECT_EQ(layout.Letters().size(), 8u);
}

TEST_F(Text, ChineseLettersUseAFontThatHasThem) {
  Set("a你b");
  auto letters = layout.Letters();
  ASSERT_EQ(letters.size(), 3u);
  EXPECT_EQ(letters[0].glyph.face, letters[2].glyph.face);
  EXPECT_NE(letters[0].glyph.face, letters[1].glyph.face);
  // Glyph 0 is what a font draws for a character it lacks.
  EXPECT_GT(letters[1].glyph.index, 0u);
  EXPECT_FLOAT_EQ(letters[2].pen.x - letters[1].pen.x,
                  20);  // a Chinese letter is as wide as the font size
  EXPECT_EQ(log, "");
}

TEST_F(Text, AClickWhereTheCaretIsDrawnFindsItsPlaceInTheText) {
  string text = "Ming 小明\n\nfishes at noon";
  Set(text, {90, 200});
  float foot = 1000;
  for (std::size_t at = 0; at < text.size(); Utf::Next(text, at)) {
    auto caret = layout.CaretAt(at);
    EXPECT_LE(caret.foot.y, foot);
    foot = caret.foot.y;
    // The point lies just right of the caret and at half its height, away from the borders to the
    // previous character and to other lines.
    EXPECT_EQ(layout.PositionAt(caret.foot + vec2(0.1f, caret.height / 2)), at);
  }
  EXPECT_EQ(layout.PositionAt({-50, 500}), 0u);
  EXPECT_EQ(layout.PositionAt({500, -50}), text.size());
  Set("", {90, 200});
  EXPECT_GT(layout.CaretAt(0).height, 0);  // an empty text has a caret, too
}

TEST_F(Text, ShrinksToItsAreaOrEndsWithAnEllipsis) {
  string text = "Catch three fish before the sun goes down";
  vec2 area{150, 50};
  Set(text, area);
  EXPECT_GT(layout.Size().y, area.y);

  style.smallestSize = 8;
  Set(text, area);
  EXPECT_LE(layout.Size().y, area.y);
  EXPECT_GT(layout.FontSize(), 8);
  float chosen = layout.FontSize();
  // Shrinking is turned off to try a size one larger than the chosen one. If that fitted, the
  // layout would have shrunk the text more than needed.
  style.smallestSize = 0;
  style.size = chosen + 1;
  Set(text, area);
  EXPECT_TRUE(layout.Size().y > area.y || layout.Size().x > area.x) << "a larger size fits too";

  style.size = 20;
  style.overflow = TextOverflow::Ellipsis;
  for (bool wrap : {true, false}) {
    style.wrap = wrap;
    Set(text, area);
    EXPECT_TRUE(layout.Shortened());
    EXPECT_LE(layout.Size().x, area.x + 0.5f);
    EXPECT_LE(layout.Size().y, area.y + 0.5f);
    EXPECT_GT(layout.Letters().size(), 10u);
  }
}

TEST_F(Text, LaysOutAnyBytesWithoutCrashing) {
  std::mt19937 random(7);
  const string pieces[] = {string("\0", 1),
                           "\xFF",
                           "\xE4",
                           "\xED\xA0\x80",
                           "<b>",
                           "</b>",
                           "<size=9>",
                           "\n",
                           "\t",
                           "\r",
                           " ",
                           "中",
                           "，",
                           "a",
                           "\xCC\x81",
                           "\xF0\x9F\x98\x80",
                           "\xE2\x80\x8D"};
  for (int round = 0; round < 2000; ++round) {
    string text;
    for (int i = random() % 12; i >= 0; --i) text += pieces[random() % std::size(pieces)];
    style.wrap = random() % 2;
    style.smallestSize = random() % 2 * 5.0f;
    style.overflow = static_cast<TextOverflow>(random() % 2);
    vec2 area(random() % 60, random() % 60);
    layout.Set(text, style, area, 1 + random() % 3 / 2.0f);
    // Goes byte by byte, so that it also asks for offsets inside a character.
    for (std::size_t at = 0; at <= text.size(); ++at) layout.CaretAt(at);
    EXPECT_LE(layout.PositionAt(area), text.size());
  }
}
}  // namespace
