/*
 * Turns JSON objects into typed settings and keeps settings in the store. When parsing, the
 * description gives the type of each member, the member's text goes through the matching parser,
 * and a malformed one throws an exception that is caught per member, so the rest still count. In
 * the store each value has a prefix for its type, and a marker with the description's identifier
 * tells that a save took place.
 */
#include "framework/config/model_reading.h"

#include "common/core/conversions.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "framework/config/model_downloaders.h"

namespace Common::Model {

using engine::Join;
using Utils::JSONHelper::TextOf;
namespace Log = engine::Log;
namespace Store = engine::Store;

namespace JSONToSettings {

namespace {
const char* TypeName(const JSONValue& value) {
  // Indexed by rapidjson's type numbers, in which false and true are separate types; hence
  // "boolean" is there twice.
  constexpr const char* names[] = {"null", "boolean", "boolean", "map", "list", "text", "number"};
  return names[value.GetType()];
}

// Converts by way of the value's text, so the same parsers serve whatever JSON type the member
// has.
void ParseMember(std::string_view key, const JSONValue& value, ModelDescription::ValueType type,
                 Settings& settings) {
  // Refused before the switch, so that a null doesn't become a text either, not even for a TEXT
  // key.
  if (value.IsNull()) throw std::invalid_argument("It has no value");
  std::string text = TextOf(value);
  switch (type) {
    case ModelDescription::ValueType::TEXT:
      return settings.SetString(key, std::move(text));
    case ModelDescription::ValueType::INT:
      return settings.SetInt(key, ParseInt(text));
    case ModelDescription::ValueType::FLOAT:
      return settings.SetFloat(key, ParseFloat(text));
    case ModelDescription::ValueType::BOOL:
      return settings.SetBool(key, ParseBool(text));
  }
}

// The result has only the keys that are in the object and could be converted. Defaults are not
// filled in here.
Settings ParseMembers(const JSONValue& object, const ModelDescription& description,
                      bool warnOfUndeclared) {
  Settings settings;
  for (const auto& member : object.GetObject()) {
    std::string_view key(member.name.GetString(), member.name.GetStringLength());
    auto type = description.GetTypeFor(key);
    if (!type && warnOfUndeclared)
      Log::Warning("Key ", key, " undefined in model! Setting its type to: TEXT");
    // The try block is inside the loop so that one bad member doesn't end the parsing. FileWithKey
    // reads the files again, which is acceptable only because it happens on this error path.
    try {
      ParseMember(key, member.value, type.value_or(ModelDescription::ValueType::TEXT), settings);
    } catch (const std::invalid_argument& error) {
      Log::Error("The setting \"", key, "\" can't be used: ", error.what(), ". It is in ",
                 Connection::FileWithKey(key));
    }
  }
  return settings;
}

// Throws the type that ParseMembers catches. Being noreturn, it lets the parsers end without a
// return statement.
[[noreturn]] void Fail(std::string_view text, const char* type) {
  throw std::invalid_argument(Join("Couldn't convert ", text, " to ", type, "!"));
}
}  // namespace

std::optional<Settings> ParseTwoStepsTranslations(const JSONValue& jsonSettings,
                                                  const ModelDescription& jsonDescription) {
  // Undeclared keys cause no warning here, unlike in ParseGetContentModel; they are simply read as
  // texts.
  if (jsonSettings.IsObject()) return ParseMembers(jsonSettings, jsonDescription, false);
  if (jsonSettings.IsNull()) {
    Log::Warning("Tried to parse invalid, null JSON result!");
  } else {
    Log::Warning("Tried to parse invalid JSON: main element isn't Dictionary<string,object>! It's ",
                 TextOf(jsonSettings), " / type: ", TypeName(jsonSettings));
    TroubleshootJsonResultData(jsonSettings, "");
  }
  return std::nullopt;
}

std::optional<Settings> ParseGetContentModel(const JSONValue& jsonSettings,
                                             const ModelDescription& jsonDescription) {
  if (jsonSettings.IsObject()) return ParseMembers(jsonSettings, jsonDescription, true);
  Log::Warning(jsonSettings.IsNull() ? "Tried to parse invalid, null JSON result!"
                                     : "Tried to parse invalid JSON: main element isn't "
                                       "Dictionary<string,object>!");
  return std::nullopt;
}

int ParseInt(std::string_view text) {
  if (auto number = ToNumber<int>(text)) return *number;
  Fail(text, "int");
}

float ParseFloat(std::string_view text) {
  std::string digits(text);
  // Commas count as group separators: "1,234.5" is read as 1234.5, and "1,5" as 15, not as one and
  // a half.
  std::erase(digits, ',');
  if (auto number = ToNumber<float>(digits)) return *number;
  Fail(text, "float");
}

bool ParseBool(std::string_view text) {
  // The words are tried before the number, in any case and with blanks around them. Then "0" gives
  // false and another integer, such as "2", gives true; anything else throws.
  if (EqualIgnoringCase(Trimmed(text), "true")) return true;
  if (EqualIgnoringCase(Trimmed(text), "false")) return false;
  if (auto number = ToNumber<int>(text)) return *number != 0;
  Fail(text, "bool");
}

void TroubleshootJsonResultData(const JSONValue& data, const std::string& logPrefix) {
  Log::Info(logPrefix, " data type: ", TypeName(data), " value: ", TextOf(data));
  if (!data.IsArray()) return;
  Log::Info(logPrefix, " it's a list with length: ", data.Size());
  // Each level of nesting adds " -" to the prefix, so from an empty prefix the elements get " -"
  // and those of an inner list " - -". Maps are logged whole, without descending into them.
  for (const auto& element : data.GetArray()) TroubleshootJsonResultData(element, logPrefix + " -");
}

}  // namespace JSONToSettings

namespace StoreToSettings {

bool HasSavedModelDataFor(const ModelDescription& modelDescription) {
  // Save writes 1 under this key, so 0 means that nothing was saved for the identifier.
  return Store::GetInt(HAS_SAVED_MODEL_VER_ID + modelDescription.GetIdentifier()) != 0;
}

// The declared defaults decide which keys are read, with which type and which fallback. A stored
// key that is no longer declared is ignored.
Settings Load(const ModelDescription& modelDescription) {
  const Settings& defaults = modelDescription.GetDefaultSettings();
  Settings settings;
  for (const auto& [key, value] : defaults.GetStrings())
    settings.SetString(key, Store::GetText(STRINGS_PREFIX + key, value));
  for (const auto& [key, value] : defaults.GetInts())
    settings.SetInt(key, Store::GetInt(INTS_PREFIX + key, value));
  for (const auto& [key, value] : defaults.GetFloats())
    settings.SetFloat(key, Store::GetFloat(FLOATS_PREFIX + key, value));
  // Booleans are stored as integers, so the default goes in as 0 or 1 and the result is compared
  // with 0.
  for (const auto& [key, value] : defaults.GetBools())
    settings.SetBool(key, Store::GetInt(BOOLS_PREFIX + key, value) != 0);
  return settings;
}

// Writes all that `settings` holds, declared or not; the description gives only the identifier.
// The value keys don't contain that identifier, so descriptions that declare the same key with the
// same type share its stored value.
void Save(const ModelDescription& modelDescription, const Settings& settings) {
  for (const auto& [key, value] : settings.GetStrings()) Store::Set(STRINGS_PREFIX + key, value);
  for (const auto& [key, value] : settings.GetInts()) Store::Set(INTS_PREFIX + key, value);
  for (const auto& [key, value] : settings.GetFloats()) Store::Set(FLOATS_PREFIX + key, value);
  for (const auto& [key, value] : settings.GetBools()) Store::Set(BOOLS_PREFIX + key, int(value));
  // The marker comes last, once all values have been set.
  Store::Set(HAS_SAVED_MODEL_VER_ID + modelDescription.GetIdentifier(), 1);
}

}  // namespace StoreToSettings

}  // namespace Common::Model
