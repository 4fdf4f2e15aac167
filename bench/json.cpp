// Writing and reading the largest records that the game stores. For comparison, the same records
// are written and read field by field with RapidJSON.
#include "common/core/json.h"

#include <benchmark/benchmark.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include "common/core/ordered_map.h"

namespace {
using namespace Common::Utils;
using engine::quat;
using engine::vec3;

enum class QuestKind { Collect };
// JSONHelper gets the fields from DESCRIBE, whereas WriteByHand and ReadByHand name each one. A
// new field must be added in all three places, or the two ways no longer do the same work.
struct Quest {
  int id = 0;
  QuestKind type{};
  int prize = 0, queueNumber = 0, stepsNeeded = 1;
  bool claimable = false;
  std::vector<int> numbers;
  std::vector<std::string> texts;
  DESCRIBE(Quest, void, id, type, prize, queueNumber, stepsNeeded, claimable, numbers, texts)
};
using Quests = std::vector<Quest>;

struct Placed {
  int prefabId = 0;
  std::string prefabName;
  vec3 prefabPosition{0};
  // The first number is w, so this is the rotation that changes nothing.
  quat prefabRotation{1, 0, 0, 0};
  float prefabControllerRadius = 0.5f;
  DESCRIBE(Placed, void, prefabId, prefabName, prefabPosition, prefabRotation,
           prefabControllerRadius)
};
using PlacedObjects = OrderedMap<std::string, OrderedMap<std::string, Placed>>;

Quests MakeQuests() {
  // The vector has its full size at once and the loop assigns by index. The quotes in the second
  // text make the writers escape characters and the readers undo it.
  Quests quests(2000);
  for (int i = 0; i < 2000; ++i)
    quests[i] = {i, {}, i * 10, i, i % 40 + 1, false, {i, i * 7}, {"cow", "a \"brown\" cow"}};
  return quests;
}
PlacedObjects MakePlaced() {
  PlacedObjects placed;
  // Ten objects in a row share a chunk, which gives 200 chunks. The division comes first and drops
  // the remainder: i = 25 gives 2 * 7919 - 1679270002 = -1679254164 as the key of the chunk and
  // "25" as that of the object.
  for (int i = 0; i < 2000; ++i)
    placed[std::to_string(i / 10 * 7919 - 1679270002)][std::to_string(i)] = {
        i, "Boats/RowingBoat", vec3(i * 0.37f, 31.5f, -i * 1.13f), quat(0.7071f, 0, 0.7071f, 0)};
  return placed;
}

using Writer = rapidjson::PrettyWriter<rapidjson::StringBuffer>;
void Text(Writer& to, const std::string& text) { to.String(text.data(), text.size()); }
// The overloads for the two kinds of records have the same name, so that WriteRapidJson can call
// either through its template.
void WriteByHand(Writer& to, const Quests& quests) {
  to.StartArray();
  for (const auto& quest : quests) {
    to.StartObject();
    to.Key("id"), to.Int(quest.id);
    // The enum is wrapped in an object with a single member, and ReadByHand unwraps it the same
    // way.
    to.Key("type"), to.StartObject(), to.Key("value__"), to.Int(int(quest.type)), to.EndObject();
    to.Key("prize"), to.Int(quest.prize);
    to.Key("queueNumber"), to.Int(quest.queueNumber);
    to.Key("stepsNeeded"), to.Int(quest.stepsNeeded);
    to.Key("claimable"), to.Bool(quest.claimable);
    to.Key("numbers"), to.StartArray();
    for (int number : quest.numbers) to.Int(number);
    to.EndArray(), to.Key("texts"), to.StartArray();
    for (const auto& text : quest.texts) Text(to, text);
    to.EndArray(), to.EndObject();
  }
  to.EndArray();
}
void WriteByHand(Writer& to, const PlacedObjects& placed) {
  to.StartObject();
  for (const auto& [chunk, objects] : placed) {
    // A key may be written as an ordinary string, because the writer tells keys from values by
    // their position in the object. Each key must therefore be followed by exactly one value.
    Text(to, chunk), to.StartObject();
    for (const auto& [id, object] : objects) {
      Text(to, id), to.StartObject();
      to.Key("prefabId"), to.Int(object.prefabId);
      to.Key("prefabName"), Text(to, object.prefabName);
      const auto& p = object.prefabPosition;
      to.Key("prefabPosition"), to.StartObject();
      // Each float is widened to a double, and the digits are those of the double: 0.37f becomes
      // 0.37000000476... and not 0.37. This makes the text longer but keeps the value exact.
      to.Key("x"), to.Double(p.x), to.Key("y"), to.Double(p.y), to.Key("z"), to.Double(p.z);
      const auto& r = object.prefabRotation;
      to.EndObject(), to.Key("prefabRotation"), to.StartObject();
      to.Key("x"), to.Double(r.x), to.Key("y"), to.Double(r.y);
      to.Key("z"), to.Double(r.z), to.Key("w"), to.Double(r.w), to.EndObject();
      to.Key("prefabControllerRadius"), to.Double(object.prefabControllerRadius), to.EndObject();
    }
    to.EndObject();
  }
  to.EndObject();
}

std::string TextOf(const JSONValue& value) { return {value.GetString(), value.GetStringLength()}; }
// Appends to `quests`, so the caller passes an empty vector. RapidJSON searches the members for
// each name and asserts that it exists, so the text must contain every field that is read here.
void ReadByHand(const JSONValue& from, Quests& quests) {
  for (const auto& value : from.GetArray()) {
    auto& quest = quests.emplace_back();
    quest.id = value["id"].GetInt();
    quest.type = QuestKind(value["type"]["value__"].GetInt());
    quest.prize = value["prize"].GetInt();
    quest.queueNumber = value["queueNumber"].GetInt();
    quest.stepsNeeded = value["stepsNeeded"].GetInt();
    quest.claimable = value["claimable"].GetBool();
    for (const auto& number : value["numbers"].GetArray()) quest.numbers.push_back(number.GetInt());
    for (const auto& text : value["texts"].GetArray()) quest.texts.push_back(TextOf(text));
  }
}
void ReadByHand(const JSONValue& from, PlacedObjects& placed) {
  for (const auto& chunk : from.GetObject()) {
    // The index operator creates the entry for a new key, and the reference saves a further search
    // for each object of the chunk.
    auto& objects = placed[TextOf(chunk.name)];
    for (const auto& member : chunk.value.GetObject()) {
      auto& object = objects[TextOf(member.name)];
      const auto& value = member.value;
      object.prefabId = value["prefabId"].GetInt();
      object.prefabName = TextOf(value["prefabName"]);
      const auto& p = value["prefabPosition"];
      object.prefabPosition = {p["x"].GetFloat(), p["y"].GetFloat(), p["z"].GetFloat()};
      const auto& r = value["prefabRotation"];
      // The constructor takes w first, while the text has x, y, z, w. Reading by name keeps the
      // two orders from being mixed up.
      object.prefabRotation = {r["w"].GetFloat(), r["x"].GetFloat(), r["y"].GetFloat(),
                               r["z"].GetFloat()};
      object.prefabControllerRadius = value["prefabControllerRadius"].GetFloat();
    }
  }
}

// `Make` is one of the two functions above, passed as a template argument. It runs before the
// loop, so making the records isn't timed.
template <auto Make>
void WriteRecords(benchmark::State& state) {
  auto records = Make();
  for (auto _ : state) benchmark::DoNotOptimize(JSONHelper::ToJSON(records));
}
template <auto Make>
void WriteRapidJson(benchmark::State& state) {
  auto records = Make();
  for (auto _ : state) {
    // Buffer and writer are new in each iteration, because the writer can't start a second
    // document without a reset and the buffer would keep the old text.
    rapidjson::StringBuffer text;
    Writer writer(text);
    writer.SetIndent('\t', 1);
    WriteByHand(writer, records);
    // The copy into a string is timed on purpose of the comparison: this side, too, has to end
    // with a text that outlives the buffer.
    benchmark::DoNotOptimize(std::string(text.GetString(), text.GetSize()));
  }
}
template <auto Make>
void ReadRecords(benchmark::State& state) {
  // Both readers get text from JSONHelper, so they parse the same characters. It is written once,
  // outside the timed loop.
  auto text = JSONHelper::ToJSON(Make());
  for (auto _ : state) benchmark::DoNotOptimize(JSONHelper::Deserialize<decltype(Make())>(text));
}
template <auto Make>
void ReadRapidJson(benchmark::State& state) {
  auto text = JSONHelper::ToJSON(Make());
  for (auto _ : state) {
    rapidjson::Document document;
    // With this flag the numbers are rounded correctly. RapidJSON's faster default can be off in
    // the last digits.
    document.Parse<rapidjson::kParseFullPrecisionFlag>(text.data(), text.size());
    // Declared inside the loop because ReadByHand appends; otherwise the records would pile up
    // from one iteration to the next. Freeing them is part of the time.
    decltype(Make()) records;
    ReadByHand(document, records);
    benchmark::DoNotOptimize(records);
  }
}
BENCHMARK(WriteRecords<MakeQuests>)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteRapidJson<MakeQuests>)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadRecords<MakeQuests>)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadRapidJson<MakeQuests>)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteRecords<MakePlaced>)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteRapidJson<MakePlaced>)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadRecords<MakePlaced>)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadRapidJson<MakePlaced>)->Unit(benchmark::kMicrosecond);

}  // namespace
