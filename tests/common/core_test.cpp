/*
 * Checks the shared helpers for texts, claims, random numbers, easing, containers, parsing,
 * hashing, vectors, noise and components. Most tests pass fixed inputs to a helper and compare the
 * result with a value worked out by hand, so they share no state and can run in any order. Those
 * built on CommonCore run inside the engine fixture, which gives them the captured log and the
 * creation of objects. Where results are random, a test fixes the seed or checks only what must
 * hold for any draw.
 */
#include <deque>

#include "common/core/claims.h"
#include "common/core/collections.h"
#include "common/core/conversions.h"
#include "common/core/convert_dictionary.h"
#include "common/core/copy_components.h"
#include "common/core/easing.h"
#include "common/core/exception_report.h"
#include "common/core/fill_in.h"
#include "common/core/hash.h"
#include "common/core/json.h"
#include "common/core/maybe.h"
#include "common/core/noise.h"
#include "common/core/random.h"
#include "common/core/serialisable.h"
#include "common/core/vectors.h"
#include "tests/engine/fixture.h"

namespace {
using namespace Common::Utils;
using namespace engine;

// The name of this fixture is part of the class name that the exception report test expects, so
// renaming it breaks that test.
struct CommonCore : EngineTest {};

TEST(FillIn, ChoosesTheSingularOrPluralByTheNumber) {
  // Only the number 1 picks the word before the bar; 0 takes the plural. Braces without a bar or a
  // closing brace, and bars outside braces, stay as they are.
  const std::string text = "{0} {tree|trees}, {one|many} of {0}";
  EXPECT_EQ(FillIn(text, 1), "1 tree, one of 1");
  EXPECT_EQ(FillIn(text, 0), "0 trees, many of 0");
  EXPECT_EQ(FillIn("a|b {0} {c", 2), "a|b 2 {c");
}

TEST(Claims, AStateStaysOnUntilItsLastClaimIsReleased) {
  std::string changes;
  // Declared outside the block so that it is still alive when the Claims object is destroyed.
  Common::Claim survivor;
  {
    // The callback runs only when the state changes, not for each claim: two claims add a single
    // plus.
    Common::Claims still([&](bool on) { changes += on ? '+' : '-'; });
    Common::Claim scene(still), vehicle(still);
    scene = Common::Claim(still);  // the new claim is made before the old one is released
    scene.Release();
    // A second release must do nothing. If it counted again, it would take away the claim of
    // vehicle and the state would go off too early.
    scene.Release();
    EXPECT_TRUE(still);
    // Moving hands the claim over without releasing it, so no minus is noted until survivor is
    // overwritten with an empty claim.
    survivor = std::move(vehicle);
    EXPECT_EQ(changes, "+");
    survivor = {};
    EXPECT_FALSE(still);
    EXPECT_EQ(changes, "+-");
    survivor = Common::Claim(still);
  }
  EXPECT_FALSE(survivor);  // a claim may outlive its Claims
}

// ---- Random -------------------------------------------------------------------------------------

TEST(DeterministicRng, DrawsTheNumbersOfTheStandardMersenneTwister) {
  // 5489 is the default seed of std::mt19937, whose first outputs are well known. A seed of -1 has
  // to be read as the unsigned 4294967295.
  DeterministicRNG reference(5489), negative(-1);
  for (auto number : {3499211612u, 581869302u, 3890346734u})
    EXPECT_EQ(reference.NextUInt32(), number);
  EXPECT_EQ(negative.NextUInt32(), std::mt19937(4294967295u)());

  // Both generators have the same seed and stay in step only if Next and NextFloat use up equally
  // many draws.
  DeterministicRNG ints(7), same(7);
  int seen = 0;
  for (int i = 0; i < 1000; ++i) {
    int number = ints.Next(-5, 5);
    EXPECT_EQ(number, -5 + int(same.NextFloat() * 10));
    // Each result sets one bit: -5 sets bit 0 and 4 sets bit 9. Ten ones therefore mean that all
    // ten values came up and that the upper limit 5, which would set bit 10, never did.
    seen |= 1 << (number + 5);
  }
  EXPECT_EQ(seen, 0b1111111111);
  EXPECT_EQ(ints.Next(3, 3), 3);
  for (int i = 0; i < 100; ++i) {
    // Reversed limits are accepted. The widest limits are called only to run them, as their
    // difference doesn't fit in an int.
    EXPECT_LE(ints.Next(10, 0), 10);
    ints.Next(INT32_MIN, INT32_MAX);
  }
}

TEST_F(CommonCore, RandomPicksWorkWithEmptyAndChangingLists) {
  std::vector<int> none, list{4, 5, 6};
  // Both pickers return a default value for an empty list, but only Misc::Random writes to the
  // log.
  EXPECT_EQ(GetRandomItem(none), 0);
  EXPECT_EQ(log, "");
  EXPECT_EQ(Misc::Random(none), 0);
  EXPECT_EQ(log, "Array is null or empty\n");
  EXPECT_EQ(GetLastItem(list), 6);

  auto loop = Enumerators::Loop(list);
  auto random = Enumerators::RandomButNotPrevious(list);
  EXPECT_EQ(loop(), 4);
  EXPECT_EQ(loop(), 5);
  // The first item counts as the previous one at the start, so even the first draw can't be 4.
  int last = 4;
  for (int i = 0; i < 50; ++i) {
    int next = random();
    EXPECT_NE(next, last);
    last = next;
  }
  // After two calls the loop would go on at index 2, which no longer exists. It reads the list
  // afresh at each call and starts again at 4.
  list.resize(2);
  EXPECT_EQ(loop(), 4) << "the list is shorter now";

  int sum = 0;
  while (!list.empty()) sum += GetAndRemoveRandomItem(list);
  // 4 + 5 is reached only if each remaining item is taken out exactly once.
  EXPECT_EQ(sum, 9);

  // Limits in the wrong order still give a number, and drawing doesn't swap the fields.
  MinMax turned{5, 2};
  EXPECT_GE(turned.GetRandom(), 2);
  EXPECT_EQ(turned.max, 5);
}

// ---- Easing -------------------------------------------------------------------------------------

TEST(Ease, MatchesTheFormulaOfEachCurve) {
  using enum EaseType;
  // The value is the height of the curve between 0 and 1, which is then scaled to the range from
  // 10 to 12: OutQuad at 0.5 gives 0.75, so 11.5 is expected. The false argument turns clamping
  // off, which lets OutBack be tried at 1.2, beyond its end.
  const struct {
    EaseType type;
    float progress, value;
  } cases[] = {
      {Lerp, 0.3f, 0.3f},
      {InQuad, 0.5f, 0.25f},
      {OutQuad, 0.5f, 0.75f},
      {InOutQuad, 0.75f, 0.875f},
      {InCubic, 0.5f, 0.125f},
      {InQuart, 0.5f, 0.0625f},
      {OutQuint, 0.5f, 0.96875f},
      {InSine, 2.0f / 3, 0.5f},
      {OutSine, 1.0f / 3, 0.5f},
      {InExpo, 0.9f, 0.5f},
      {InOutExpo, 0.5f, 0.5f},
      {OutCirc, 0.2f, 0.6f},
      {InElastic, 0.7f, 0.125f},
      {OutElastic, 0.3f, 0.875f},
      {InOutElastic, 0.5f, 0.5f},
      {InOutElastic, 0.275f, 0.5f * std::exp2(-4.5f)},
      {InBack, 0.5f, 0.25f * (1.35079f - 1.70158f)},
      {OutBack, 1.2f, 1 + 0.04f * (2.70158f * 0.2f + 1.70158f)},
      {InOutBack, 0.25f, 0.125f * (1.7974547f - 2.5949094f)},
      {OutBounce, 1.5f / 2.75f, 0.75f},
      {InBounce, 1 - 1.5f / 2.75f, 0.25f},
      {InOutBounce, 0.5f + 0.75f / 2.75f, 0.875f},
  };
  for (const auto& [type, progress, value] : cases)
    EXPECT_NEAR(Easing::Ease(type, 10, 12, progress, false), 10 + 2 * value, 1e-5)
        << NameOf(type) << " at " << progress;
  // Two arcs of the bounce meet at 2 / 2.75. Both reach 1 there, as 0.75 + 0.25 and as 0.9375 +
  // 0.0625.
  EXPECT_NEAR(Easing::Ease(OutBounce, 0, 1, 2 / 2.75f, true, 1, 2), 1, 1e-5);

  for (const auto& type : NamedValues(EaseType())) {
    SCOPED_TRACE(type.name);
    // The ends are compared exactly, without a tolerance, because an animation has to finish on
    // its target. Without the last argument, progress outside 0 to 1 is clamped to the nearer end.
    EXPECT_EQ(Easing::Ease(type.value, 0.1f, 0.7f, 0, false), 0.1f);
    EXPECT_EQ(Easing::Ease(type.value, 0.1f, 0.7f, 1, false), 0.7f);
    EXPECT_EQ(Easing::Ease(type.value, 0.1f, 0.7f, -0.5f), 0.1f);
    EXPECT_EQ(Easing::Ease(type.value, 0.1f, 0.7f, 1.5f), 0.7f);
    EXPECT_EQ(Easing::Ease(type.value, 3, 3, 0.4f), 3) << "the start and the end are the same";
    // Curves made of several pieces could jump where the pieces meet. Steps of 0.001 that move the
    // value by more than 0.05 count as a gap.
    for (float t = 0.001f; t < 1; t += 0.001f)
      EXPECT_NEAR(Easing::Ease(type.value, 0, 1, t), Easing::Ease(type.value, 0, 1, t - 0.001f),
                  0.05f)
          << "a gap at " << t;
  }
  // The curve is applied to the alpha channel as well: 0.5 squared is 0.25, which scales each
  // channel.
  EXPECT_EQ(Easing::EaseColor(InQuad, {0, 0, 0, 0}, {1, 0, 0.5f, 1}, 0.5f),
            (Color{0.25f, 0, 0.125f, 0.25f}));
}

// ---- Containers ---------------------------------------------------------------------------------

TEST(Serialisable, ContainersAreStoredAsLists) {
  SerializableSet<std::string> chests;
  chests.GetSet() = {"b", "a"};
  auto text = JSONHelper::ToCompactJSON(chests);
  EXPECT_EQ(text, R"({"setItems":["a","b"]})");
  auto back = JSONHelper::Deserialize<SerializableSet<std::string>>(text);
  EXPECT_EQ(back->GetSet(), chests.GetSet());
  // The list serves only for storage; once the set has been filled from it, it is empty.
  EXPECT_TRUE(back->setItems.empty());

  SerializableDictionary<int, std::string> names;
  // The keys are added out of order to show that the dictionary keeps the order of insertion,
  // while the set above is written sorted.
  names.GetDict()[3] = "c";
  names.GetDict()[1] = "a";
  EXPECT_EQ(JSONHelper::ToCompactJSON(names), R"({"keysItems":[3,1],"valueItems":["c","a"]})");
  // For a repeated key the last value wins, and the third value is dropped because it has no key.
  auto twice = JSONHelper::Deserialize<SerializableDictionary<int, int>>(
      R"({"keysItems":[7,7],"valueItems":[1,2,3]})");
  EXPECT_EQ(twice->GetDict(), (OrderedMap<int, int>{{7, 2}}));
}

TEST(Collections, ValuesAreCountedDuplicatesRemovedAndQueuesEmptied) {
  OrderedMap<std::string, int> counts;
  AddToValueOrCreate(counts, "wood", 3);
  AddToValueOrCreate(counts, "wood", -5);
  EXPECT_EQ(counts.at("wood"), -2);
  // The sum wraps around at the upper limit instead of stopping there.
  counts["wood"] = INT32_MAX;
  AddToValueOrCreate(counts, "wood", 1);
  EXPECT_EQ(counts.at("wood"), INT32_MIN);
  // Items are compared by their last digit: 31 shares the 1 with 11, and the first of them is
  // kept.
  EXPECT_EQ(RemoveDuplicates(std::vector{11, 22, 31}, [](int x) { return x % 10; }),
            (std::vector{11, 22}));
  EXPECT_EQ(ToStringArray(OrderedMap<std::string, int>{{"a", 1}, {"b", 2}}), "a 1b 2");

  std::deque<int> queue{4, 5};
  EXPECT_EQ(DequeueOrNull(queue), 4);
  // The two calls may run in either order, but one takes the 5 and the other finds the queue empty
  // and adds 0.
  EXPECT_EQ(DequeueOrNull(queue) + DequeueOrNull(queue), 5);
}

TEST(Collections, DoWhileRepeatsItsActionForEachItem) {
  const std::vector numbers{1, 2, 3};
  std::string calls;
  auto note = [&](int number) { calls += std::to_string(number); };
  // The action runs at least once per item, before the item is handed out. Item 1 repeats until
  // three calls are noted, item 2 runs once as the condition is already false, and the break keeps
  // item 3 from running at all.
  for (int number : DoWhile(numbers, note, [&] { return calls.size() < 3; }))
    if (number == 2) break;
  EXPECT_EQ(calls, "1112");
}

struct Pebble {
  int weight = 1;
  std::string name = "plain";
  DESCRIBE(Pebble, void, weight, name)
};
TEST(Collections, ADictionaryIsConvertedToARecord) {
  using Common::Utils::Misc::ConvertDictionaryTo;
  // A key that is absent leaves the field at its default. A fraction for an int field or an
  // unknown key throws instead of being ignored.
  const auto pebble = ConvertDictionaryTo<Pebble>({{"weight", 7}});
  EXPECT_EQ(pebble.weight, 7);
  EXPECT_EQ(pebble.name, "plain");
  EXPECT_ANY_THROW(ConvertDictionaryTo<Pebble>({{"weight", 7.5}}));
  EXPECT_ANY_THROW(ConvertDictionaryTo<Pebble>({{"colour", 7}}));
}

TEST(Collections, GenerateAndCombineAreLazyRanges) {
  int calls = 0, sum = 0;
  // Gives 3, 2 and 1, then an empty value on the fourth call, which ends the range.
  auto countdown = [&]() -> std::optional<int> {
    return ++calls < 4 ? std::optional(4 - calls) : std::nullopt;
  };
  for (int number : Generate(countdown)) sum = sum * 10 + number;
  EXPECT_EQ(sum, 321);
  EXPECT_EQ(calls, 4);

  std::vector prices{5, 6, 7, 8};
  std::vector<std::string> names{"axe", "pick"};
  std::string all;
  // The shorter list sets the length, so the prices 7 and 8 are never used.
  for (const auto& line : Combine(names, prices, [](const auto&name, int price) {
         return name + std::to_string(price) + " ";
       }))
    all += line;
  EXPECT_EQ(all, "axe5 pick6 ");
}

TEST(Maybe, AChainOfCallsEndsAtTheFirstEmptyValue) {
  using namespace MaybeMonad;
  struct Car {
    int wheels = 4;
  };
  struct Person {
    Car* car = nullptr;
  };
  Car car;
  Person driver{&car}, walker;
  auto wheels = [](const Person* person) {
    // With passes a null pointer on, and Return turns it into -1, so a missing person and a
    // missing car end the same way.
    return Return(With(person, &Person::car), &Car::wheels, -1);
  };
  EXPECT_EQ(wheels(&driver), 4);
  EXPECT_EQ(wheels(&walker), -1);
  EXPECT_EQ(wheels(nullptr), -1);

  auto drives = [](const Person& person) { return person.car != nullptr; };
  EXPECT_EQ(If(&driver, drives), &driver);
  EXPECT_EQ(If(&walker, drives), nullptr);
  EXPECT_EQ(Unless(&walker, drives), &walker);
  // The predicate must not be called here, because it would read through the null pointer.
  EXPECT_EQ(Unless(static_cast<Person*>(nullptr), drives), nullptr);
  Do(std::optional(1), [](int) { SUCCEED(); });
  Do(std::optional<int>(), [](int) { FAIL(); });
}

// ---- Texts --------------------------------------------------------------------------------------

enum class Tool { None = 0, Axe = 1, Pick = 2, Both = 3 };
// ToEnum finds these names. Both equals Axe | Pick, which lets a list of names be combined into
// it.
DESCRIBE_ENUM(Tool, None, Axe, Pick, Both)

TEST(Conversions, NumbersBooleansAndEnumerationsAreParsed) {
  EXPECT_EQ(ToInt(" +12 ", 7), 12);
  // The whole text has to be a number that fits: 3000000000 is above the largest 32-bit int, so
  // the fallback is returned.
  for (const char* bad : {"", "12x", "1.5", "3000000000", "+-1"})
    EXPECT_EQ(ToInt(bad, 7), 7) << bad;
  EXPECT_EQ(ToLong("-3000000000", 0), -3000000000);
  EXPECT_EQ(ToFloat("1.5e2", 0), 150);
  for (const char* bad : {"1,5", "nan", "1e99", "0x10"}) EXPECT_EQ(ToFloat(bad, 7), 7) << bad;
  EXPECT_TRUE(ToBool(" True", false));
  EXPECT_TRUE(ToBool("yes", true));

  // Case and surrounding spaces don't matter, and names separated by commas are combined bit by
  // bit: 1 | 2 is 3. A number is taken even if no name has it, but one unknown name turns the
  // whole list into None.
  const std::pair<const char*, Tool> tools[] = {
      {"Pick", Tool::Pick}, {" pick ", Tool::Pick},     {"", Tool::None}, {"Saw", Tool::None},
      {"2", Tool::Pick},    {"axe , Pick", Tool::Both}, {"9", Tool(9)},   {"Axe,Saw", Tool::None}};
  for (auto [text, tool] : tools) EXPECT_EQ(ToEnum<Tool>(text), tool) << text;

  // IsNumeric is stricter than ToFloat: it refuses an exponent, and it wants a digit after the
  // point.
  for (const char* good : {" -0.5 ", ".5", "007"}) EXPECT_TRUE(IsNumeric(good)) << good;
  for (const char* bad : {"", "5.", "1e3", "-", "1.2.3", "+1"}) EXPECT_FALSE(IsNumeric(bad)) << bad;
  EXPECT_TRUE(HasNumeric("a1"));
}

TEST(Conversions, DatesGuidsAndLayerMasksAreParsed) {
  auto date = ToDateTime(" 2025-06-15T14:30:05 ");
  ASSERT_TRUE(date);
  // A tm counts years from 1900 and months from 0, so 125 and 5 stand for June 2025.
  EXPECT_EQ(std::tuple(date->tm_year, date->tm_mon, date->tm_mday, date->tm_hour, date->tm_sec),
            std::tuple(125, 5, 15, 14, 5));
  EXPECT_TRUE(ToDateTime("2025-06-15"));
  for (const char* bad : {"", "2025-06", "2025-13-01", "2025-06-15 noon"})
    EXPECT_FALSE(ToDateTime(bad)) << bad;
  EXPECT_EQ(ToGuid("{00112233-4455-6677-8899-AABBCCDDEEFF}"), "00112233445566778899aabbccddeeff");
  for (const char* bad : {"", "0011", "00112233-4455-6677-8899-AABBCCDDEEFG"})
    EXPECT_FALSE(ToGuid(bad)) << bad;
  // The names don't follow the order of the arguments, and layer 3 adds no text here.
  EXPECT_EQ(MaskToString(Layer::MaskOf("Mobs", "Default") | Layer::Mask(3)), "Default, Mobs");
}

TEST(Hash, MatchesKnownMd5Digests) {
  // The last text has 80 bytes, more than one 64-byte block of MD5, so the digest has to be
  // carried from block to block.
  const std::pair<const char*, const char*> cases[] = {
      {"", "d41d8cd98f00b204e9800998ecf8427e"},
      {"abc", "900150983cd24fb0d6963f7d28e17f72"},
      {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
       "57edf4a22be3c955ac49da2e2107b67a"}};
  for (auto [text, digest] : cases) EXPECT_EQ(Hash::CalculateMD5Hash(text), digest);
  // Each character outside ASCII is hashed as one question mark, not as its several UTF-8 bytes.
  EXPECT_EQ(Hash::CalculateMD5Hash("女é"), Hash::CalculateMD5Hash("??"));
}

TEST_F(CommonCore, AnExceptionReportListsNestedExceptionsAndTheLocation) {
  std::string report;
  try {
    try {
      throw std::out_of_range("no such block");
    } catch (...) {
      // This has to be thrown inside the handler, since it stores the exception being handled as
      // the nested one.
      std::throw_with_nested(std::runtime_error("the chunk can't be read"));
    }
  } catch (const std::exception& error) {
    report = ExceptionExtensions::ToLogString(error, "chunk 1,2,3");
  }
  std::size_t at = 0;
  for (const char* part :
       {"Exception Location:\r\n",
        "Class Name: CommonCore_AnExceptionReportListsNestedExceptionsAndTheLocation_Test\r\n",
        "Method Name: TestBody\r\n", "Message: the chunk can't be read\r\n", "Stack Trace: \r\n",
        "Message: no such block\r\n", "Source: std.out_of_range\r\n", "chunk 1,2,3\r\n",
        "Device OS: "}) {
    // Each search starts where the previous part was found, so the parts must also appear in this
    // order, the outer exception before the nested one.
    auto found = report.find(part, at);
    ASSERT_NE(found, report.npos) << part << "is missing, or in another place, in\n" << report;
    at = found;
  }
}

TEST(Conversions, MoneyIsRoundedByItsDecimalDigits) {
  // The double nearest to 1.005 is slightly smaller, so plain binary rounding would give 1.00.
  // Working on the decimal digits gives 1.01, and halves move away from zero, as -2.5 does to -3.
  EXPECT_EQ(Money(1.005), 1.01);
  EXPECT_EQ(Money(-9.995), -10);
  EXPECT_EQ(Money(0.004), 0);
  EXPECT_EQ(Money(1.2), 1.2);
  EXPECT_EQ(Rounded(-2.5, 0), -3);
  EXPECT_EQ(Rounded(99.95, 1), 100);
  EXPECT_EQ(Rounded(0.96, 1), 1);
  EXPECT_EQ(Rounded(1234.4999, 0), 1234);
}

TEST(Conversions, Base64IsEncodedAndDecoded) {
  // One, two and three bytes cover both lengths of padding and none. The last entry yields the
  // plus and the slash, the two characters that are neither letters nor digits.
  const std::pair<std::string, const char*> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xEF\xBF\xBF", "77+/"}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  EXPECT_EQ(FromBase64(" Zm\n9v"), "foo");
  // In turn: too short, padding incomplete, data after the padding, too much padding, and a
  // character outside the alphabet.
  for (const char* bad : {"Z", "Zg=", "Zg==Zg==", "Z===", "Zm9*"})
    EXPECT_FALSE(FromBase64(bad)) << bad;
}

// ---- Space --------------------------------------------------------------------------------------

TEST(Vectors, AreRotatedAndProjectedOntoLines) {
  vec3 v{1, 2, 3};
  EXPECT_EQ(Rotate90left(v), vec3(-3, 2, 1));
  EXPECT_EQ(Rotate90right(Rotate90left(v)), v);
  EXPECT_EQ(Rotate180(v), Rotate90left(Rotate90left(v)));
  EXPECT_NEAR(CalculateAngle(vec3(0), Right), 270, 1e-3);
  // An axis of length zero gives the origin; dividing by its length would give NaN.
  EXPECT_EQ(NearestPointOnAxis(vec3(0), v), vec3(0));
  // The line runs along z through (5, 5, 5), so only z comes from v. The direction has length 9
  // and must not scale the result.
  EXPECT_EQ(NearestPointOnLine({0, 0, 9}, v, {5, 5, 5}), vec3(5, 5, 3));
}

TEST(Noise, IsSmoothAndTheSameForTheSameSeed) {
  AltPerlin tiled(4);
  // Gradient noise is zero at whole coordinates, which becomes 0.5 in the range from 0 to 1.
  EXPECT_EQ(tiled.perlin(3, 7, 100), 0.5f);
  // The pattern repeats after 4 units, so 1.3 and 5.3 match.
  EXPECT_NEAR(tiled.perlin(1.3f, 3.6f, 2.2f), tiled.perlin(5.3f, 3.6f, 2.2f), 1e-5);
  EXPECT_EQ(tiled.OctavePerlin(1.3f, 2, 2, 1, 0.5f), tiled.perlin(1.3f, 2, 2));

  SimplexNoise noise(42), same(42), other(43);
  EXPECT_EQ(noise.Evaluate(1.5f, -2), same.Evaluate(1.5f, -2));
  EXPECT_NE(noise.Evaluate(1.5f, -2), other.Evaluate(1.5f, -2));
  // The lines run at a slant, so that the samples cross the noise cells in several dimensions.
  // Perlin is stretched from 0..1 to -1..1 to share the limits below.
  const std::function<float(float)> lines[] = {
      [](float t) { return Perlin(t, 0.3f * t - 5) * 2 - 1; },
      [&](float t) { return noise.Evaluate(t, -0.7f * t); },
      [&](float t) { return noise.Evaluate(t, -0.7f * t, 9 - t); },
      [&](float t) { return noise.Evaluate(t, -0.7f * t, 9 - t, 0.4f); },
  };
  for (const auto& line : lines) {
    float low = 0, high = 0;
    for (float t = -20; t < 20; t += 0.005f) {
      ASSERT_NEAR(line(t), line(t + 0.005f), 0.04f) << "a gap at " << t;
      low = std::min(low, line(t));
      high = std::max(high, line(t));
    }
    // Noise that is nearly flat would pass the check for gaps, so it also has to swing widely
    // enough.
    EXPECT_LT(low, -0.4f);
    EXPECT_GT(high, 0.4f);
    EXPECT_LT(std::max(-low, high), 1.05f);
  }
}

// ---- Components ---------------------------------------------------------------------------------

class Enemy : public Component {
 public:
  float speed = 1;
  int level = 3;
  std::string onlyHere = "x";
  Ref<Object> goal;
  DESCRIBE(Enemy, Component, speed, level, onlyHere, goal)
};
// Matches Enemy in the name and type of speed and goal. level has the same name but another type,
// which the copy must skip.
class Ally : public Component {
 public:
  float speed = 2;
  std::string level = "kept";
  Ref<Object> goal;
  DESCRIBE(Ally, Component, speed, level, goal)
};

TEST_F(CommonCore, FieldsAreCopiedFromOneComponentToAnother) {
  Object &camp = CreateObject("camp"), &other = CreateObject("other");
  auto& enemy = camp.Add<Enemy>();
  // With a second Enemy, camp holds the type twice. After the copy, other has two components in
  // all, its own Ally and one Enemy.
  camp.Add<Enemy>();
  auto& ally = other.Add<Ally>();
  enemy.speed = 5;
  enemy.goal = camp;
  CopyComponents::CopyFields(enemy, ally);
  EXPECT_EQ(ally.speed, 5);
  EXPECT_EQ(ally.level, "kept") << "the same name, another type";
  EXPECT_EQ(ally.goal, &camp);

  camp.SetLocalPosition({1, 2, 3});
  CopyComponents::CopySceneObjectComponents(camp, other);
  EXPECT_EQ(other.LocalPosition(), vec3(1, 2, 3));
  EXPECT_EQ(other.Components().size(), 2u);
  EXPECT_EQ(other.Get<Enemy>()->level, 3);
}

}  // namespace
