/*
 * Checks how values and records are turned into JSON text and back, how records are kept in the
 * store, and how the insertion-ordered map behaves. Person and Everything are sample records whose
 * DESCRIBE lines name the fields that are read and written. Written text is compared literally.
 * Reading goes through the helper Read, which turns a value, an empty result or an exception into
 * one string, so a single table can cover them. The tests on the engine fixture also inspect its
 * store and log.
 */
#include "common/core/json.h"

#include <memory>
#include <set>
#include <variant>

#include "common/core/ordered_map.h"
#include "common/core/stored_record.h"
#include "tests/engine/fixture.h"

namespace {
using namespace Common::Utils;
using engine::vec3;

enum class Kind { Dig = 0, Build = 1, Swim = 2 };
DESCRIBE_ENUM(Kind, Dig, Build, Swim)

struct Base {
  int inherited = 4;
  DESCRIBE(Base, void, inherited)
};
// A field that the text doesn't mention keeps the value given here, which is why reading only id
// and name still yields counts {"a":1}. Text without the required name makes reading throw. The
// defaulted comparison lets the tests compare whole records.
struct Person {
  int id = 7;
  std::string name = "Ann";
  std::vector<int> items{3, 5};
  OrderedMap<std::string, int> counts{{"a", 1}};
  bool operator==(const Person&) const = default;
  DESCRIBE(Person, void, id, name, items, counts)
  REQUIRED(name)
};
struct Everything : Base {
  Kind kind = Kind::Swim;
  vec3 place{1, 0.5f, -2.25f};
  std::optional<int> none;
  std::shared_ptr<Person> person;
  std::vector<Person> people;
  OrderedMap<std::string, OrderedMap<std::string, std::vector<bool>>> nested;
  std::uint8_t small = 255;
  // This is -(2^53 + 1), which a double can't hold, so it would come back changed if it were read
  // through floating point.
  std::int64_t large = -9'007'199'254'740'993;
  double exact = 0.1;
  float third = 1.0f / 3;
  DESCRIBE(Everything, Base, kind, place, none, person, people, nested, small, large, exact, third)
};

TEST(Json, IsWrittenInTheExpectedFormat) {
  EXPECT_EQ(JSONHelper::ToJSON(Person()),
            "{\n"
            "\t\"id\" : 7,\n"
            "\t\"name\" : \"Ann\",\n"
            "\t\"items\" : [\n"
            "\t\t3,\n"
            "\t\t5\n"
            "\t],\n"
            "\t\"counts\" : {\n"
            "\t\t\"a\" : 1\n"
            "\t}\n"
            "}");
  EXPECT_EQ(JSONHelper::ToCompactJSON(Person()),
            R"({"id":7,"name":"Ann","items":[3,5],"counts":{"a":1}})");
  EXPECT_EQ(JSONHelper::ToJSON(std::vector<int>()), "[\n]");
  EXPECT_EQ(JSONHelper::ToJSON(OrderedMap<std::string, int>()), "{\n}");
  EXPECT_EQ(JSONHelper::ToJSON(nullptr), "null");
  EXPECT_EQ(JSONHelper::ToJSON(std::vector<std::optional<int>>{{}, 2}, 1),
            "\t[\n\t\tnull,\n\t\t2\n\t]");
  EXPECT_EQ(JSONHelper::ToJSON(Kind::Swim, 0), "{\n\t\"value__\" : 2\n}");
  EXPECT_EQ(JSONHelper::ToCompactJSON(Kind::Swim), "2");
  EXPECT_EQ(JSONHelper::ToCompactJSON(OrderedMap<int, Kind>{{-3, Kind::Dig}}), R"({"-3":0})");
  EXPECT_EQ(JSONHelper::ToCompactJSON(OrderedMap<Kind, std::variant<std::monostate, std::string>>{
                {Kind::Build, {}}, {Kind::Dig, "x"}}),
            R"({"Build":null,"Dig":"x"})");
  EXPECT_EQ(JSONHelper::ToCompactJSON(std::set<std::string>{"b", "a"}), R"(["a","b"])");
  // The length is passed because the text contains a null character, at which a plain literal
  // would end: 11 single characters, 2 bytes for ä and 3 for 女 make 16.
  EXPECT_EQ(JSONHelper::ToJSON(std::string("\"\\/\b\f\n\r\t\x01\x1f\0ä女", 16)),
            "\"\\\"\\\\/\\b\\f\\n\\r\\t\\u0001\\u001f\\u0000ä女\"");
}

TEST(Json, NumbersAreWrittenWithTheExpectedDigits) {
  // The indented form gives a float up to seven significant digits and a double up to 15: 12345678
  // becomes 1.234568E+07, but 1234567 fits and stays as it is.
  const std::pair<float, const char*> floats[] = {{1, "1"},
                                                  {0.5f, "0.5"},
                                                  {-2.25f, "-2.25"},
                                                  {1.0f / 3, "0.3333333"},
                                                  {0.0001f, "0.0001"},
                                                  {1e-5f, "1E-05"},
                                                  {12345678, "1.234568E+07"},
                                                  {3.4028235e38f, "3.402823E+38"},
                                                  {1234567, "1234567"}};
  for (auto [value, text] : floats) EXPECT_EQ(JSONHelper::ToJSON(value), text);
  const std::pair<double, const char*> doubles[] = {{0.1, "0.1"},
                                                    {1.0 / 3, "0.333333333333333"},
                                                    {1e100, "1E+100"},
                                                    {123456789012345678, "1.23456789012346E+17"}};
  for (auto [value, text] : doubles) EXPECT_EQ(JSONHelper::ToJSON(value), text);
  // The compact form keeps more digits: the float nearest to the quotient is 5592405.5, which
  // needs eight.
  EXPECT_EQ(JSONHelper::ToCompactJSON(16777217 / 3.0f), "5592405.5");
}

TEST(Json, ARecordWithAllKindsOfFieldsSurvivesARoundTrip) {
  Everything all;
  all.inherited = 9;
  all.person = std::make_shared<Person>();
  all.person->name = std::string("quote \" slash \\ nul \0 ü", 24);
  all.people.resize(3);
  all.nested["b"]["x"] = {true, false};
  all.nested["a"];
  for (const auto& text : {JSONHelper::ToJSON(all), JSONHelper::ToCompactJSON(all)}) {
    auto back = JSONHelper::Deserialize<Everything>(text);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->inherited, 9);
    EXPECT_EQ(back->kind, Kind::Swim);
    EXPECT_EQ(back->place, all.place);
    EXPECT_FALSE(back->none);
    EXPECT_EQ(*back->person, *all.person);
    EXPECT_EQ(back->people, all.people);
    EXPECT_EQ(back->nested, all.nested);
    EXPECT_EQ(back->small, 255);
    EXPECT_EQ(back->large, all.large);
    EXPECT_EQ(back->exact, 0.1);
    // The indented text holds 0.3333333, which is close to the float but not equal to it. The
    // compact text, checked after the loop, has enough digits to restore it exactly.
    EXPECT_NEAR(back->third, all.third, 1e-7);
  }
  EXPECT_EQ(JSONHelper::Deserialize<Everything>(JSONHelper::ToCompactJSON(all))->third, all.third);
}

/// Reads the text as a T, and returns the value as compact JSON, or the message of the exception.
template <class T>
std::string Read(std::string_view text) {
  try {
    // Deserialize answers text that it can't parse, and null for a list, with an empty result, but
    // a value of the wrong type with an exception.
    auto value = JSONHelper::Deserialize<T>(text);
    return value ? JSONHelper::ToCompactJSON(*value) : "none";
  } catch (const std::exception& error) {
    return error.what();
  }
}
struct Case {
  std::string (*read)(std::string_view);
  const char *text, *result;
};

TEST(Json, CompatibleValuesAreConvertedAndOthersRejected) {
  using Texts = std::vector<std::string>;
  // Numbers in quotes are trimmed and parsed, and 3.0 passes as an int, whereas 2.0 is refused for
  // 64 bits. Null becomes an empty string, or an empty list in a record's field, but is an error
  // for an int. A repeated key keeps its first position and takes the last value: b 1, a 2, b 3
  // gives b 3, a 2. Unknown fields are skipped.
  const Case cases[] = {
      {Read<int>, "\" 12 \"", "12"},
      {Read<int>, "3.0", "3"},
      {Read<int>, "2.5", "Cannot convert number to int"},
      {Read<int>, "null", "Cannot convert null to int"},
      {Read<int>, "3000000000", "3000000000 is too large or too small for int"},
      {Read<std::int64_t>, "2.0", "Cannot convert number to long"},
      {Read<std::uint8_t>, "300", "300 is too large or too small for unsigned char"},
      {Read<std::uint32_t>, "-1", "-1 is too large or too small for unsigned int"},
      {Read<double>, "2", "2"},
      {Read<float>, "\"1.5\"", "1.5"},
      {Read<float>, "\"1,5\"", "\"1,5\" is no number"},
      {Read<bool>, "1", "Cannot convert whole number to bool"},
      {Read<std::string>, "0.5", "\"0.5\""},
      {Read<std::string>, "true", "\"True\""},
      {Read<std::string>, "null", "\"\""},
      {Read<Texts>, "{}", "[]"},
      {Read<Texts>, "[1,null,\"\\u5973\\n\"]", "[\"1\",\"\",\"女\\n\"]"},
      {Read<Texts>, "null", "none"},
      {Read<Texts>, "\"x\"", "Cannot convert text to std.vector"},
      {Read<OrderedMap<std::string, int>>, "[]", "{}"},
      {Read<OrderedMap<std::string, int>>, R"({"b":1,"a":2,"b":3})", R"({"b":3,"a":2})"},
      {Read<OrderedMap<int, int>>, R"({"1":1})", "Cannot convert map to "},
      {Read<std::set<int>>, "[1]", "Cannot convert list to "},
      {Read<Person>, "", "none"},
      {Read<Person>, "{\"name\":", "none"},
      {Read<Person>, "[1]", "Cannot convert list to "},
      {Read<Person>, R"({"other":[{}],"items":null,"name":"B","id":1,"id":2})",
       R"({"id":2,"name":"B","items":[],"counts":{"a":1}})"},
      {Read<Person>, R"({"id":1})",
       "Class (anonymous namespace).Person required field name cannot be defined."},
  };
  for (const auto& [read, text, result] : cases) {
    std::string got = read(text);
    // Only as many characters as expected are compared, so an entry can leave out the type name
    // that ends a message.
    EXPECT_EQ(got.substr(0, std::strlen(result)), result) << text;
  }
  // The lists are nested too deeply for a recursive parser.
  EXPECT_EQ(Read<Person>(std::string(5'000'000, '[')), "none");
}

TEST(Json, ListsAreWrappedInAnObjectWithTheFieldItems) {
  EXPECT_EQ(JSONHelper::ToJson(std::vector<int>{0, 2, 1}), R"({"Items":[0,2,1]})");
  EXPECT_EQ(JSONHelper::FromJson<vec3>(R"({"Items":[{"x":1,"y":2,"z":3}]})"),
            std::vector<vec3>{vec3(1, 2, 3)});
  // Unlike Deserialize, FromJson throws on empty text, and also when the Items list is absent.
  for (const char* bad : {"", "{}", "[1]"})
    EXPECT_THROW(JSONHelper::FromJson<int>(bad), std::exception) << bad;
}

struct StoredRecords : EngineTest {};

TEST_F(StoredRecords, ADamagedRecordIsBackedUp) {
  engine::Store::Set("good", JSONHelper::ToJSON(Person()));
  engine::Store::Set("broken", "{\"id\" : 7, \"na");
  engine::Store::Set("misfit", "{\"id\" : \"seven\"}");
  for (const char* key : {"good", "absent"}) EXPECT_EQ(*StoredRecord<Person>(key), Person());
  EXPECT_EQ(log, "");
  for (const char* key : {"broken", "misfit"}) {
    StoredRecord<Person> record(key);
    EXPECT_EQ(*record, Person());
    // Saving replaces the unreadable text under the key, so the old text has to survive under the
    // key with .damaged added.
    record.Save();
  }
  EXPECT_NE(log.find("Cannot convert text to int"), log.npos);
  EXPECT_EQ(engine::Store::GetText("broken.damaged"), "{\"id\" : 7, \"na");
  EXPECT_TRUE(engine::Store::Has("misfit.damaged"));
}

TEST_F(StoredRecords, AreReadAgainWhenTheStoreWasClosed) {
  StoredRecord<Person> record("person", RecordForm::OneLine);
  record->id = 8;
  record.Save();
  EXPECT_EQ(StoredRecord<Person>("person")->id, 8);
  engine::Store::Close();
  // The record held 8 in memory, but after the store was closed it reads again and finds no saved
  // value, so the default 7 appears.
  EXPECT_EQ(record->id, Person().id);
}

TEST_F(StoredRecords, ANumberThatIsNotFiniteIsStoredAsZero) {
  // JSON has no notation for NaN, so 0 takes its place and a message is logged; the 1 beside it is
  // unaffected.
  EXPECT_EQ(JSONHelper::ToJSON(std::vector{NAN, 1.0f}), "[\n\t0,\n\t1\n]");
  EXPECT_NE(log.find("can't be stored"), log.npos);
}

TEST(OrderedMap, KeepsTheOrderOfInsertion) {
  OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
  // This reference is written through after an erase and a thousand insertions and removals, so an
  // entry must stay at its address while others come and go.
  int& b = map["b"];
  // Assigning to an existing key keeps its place, while erasing a and adding it again moves it to
  // the end, which gives c, b, a.
  map["c"] = 4;
  map.erase("a");
  map["a"] = 5;
  for (int i = 0; i < 1000; ++i) map[std::to_string(i)] = i;
  for (int i = 0; i < 1000; ++i) EXPECT_EQ(map.erase(std::to_string(i)), 1u);
  b = 6;
  EXPECT_EQ(map, (OrderedMap<std::string, int>{{"c", 4}, {"b", 6}, {"a", 5}}));
  auto copy = map;
  map.clear();
  EXPECT_EQ(copy.find("b")->second, 6);
  auto moved = std::move(copy);
  EXPECT_TRUE(moved.contains("a"));
  EXPECT_FALSE(moved.contains("x"));
  EXPECT_THROW(moved.at("x"), std::out_of_range);
  EXPECT_FALSE(moved.try_emplace("a", 9).second);
}

}  // namespace
