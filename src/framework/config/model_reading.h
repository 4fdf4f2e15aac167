// From a JSON text to typed settings, and from there to the store and back.
#pragma once

#include "common/core/json.h"
#include "framework/config/model_description.h"

namespace Common::Model {

/// A JSON object whose members are texts, numbers and booleans becomes settings. Each value gets
/// the type that its key is declared with; that of an undeclared key is a text.
namespace JSONToSettings {

using Utils::JSONValue;

/// Logs a warning and returns nothing if the value is no object. A member of the wrong type is
/// reported and left out.
std::optional<Settings> ParseTwoStepsTranslations(const JSONValue& jsonSettings,
                                                  const ModelDescription& jsonDescription);
/// Like ParseTwoStepsTranslations, but it also warns of undeclared keys.
std::optional<Settings> ParseGetContentModel(const JSONValue& jsonSettings,
                                             const ModelDescription& jsonDescription);

// These throw std::invalid_argument if the text can't be parsed. The decimal point is ".", and a
// "," between digits is ignored. A boolean may be a number.
int ParseInt(std::string_view text);
float ParseFloat(std::string_view text);
bool ParseBool(std::string_view text);

/// Logs what a value is, with all elements of a list.
void TroubleshootJsonResultData(const JSONValue& data, const std::string& logPrefix);

}  // namespace JSONToSettings

/// Keeps settings from run to run, each value under a key of its own.
namespace StoreToSettings {

inline const std::string HAS_SAVED_MODEL_VER_ID = "has.saved.model.for.",
                         STRINGS_PREFIX = "string.prefix.", INTS_PREFIX = "int.prefix.",
                         FLOATS_PREFIX = "float.prefix.", BOOLS_PREFIX = "bool.prefix.";

/// True if settings with this description's identifier have been saved before.
bool HasSavedModelDataFor(const ModelDescription& modelDescription);
/// Loads the declared keys from the store. A key that is missing there gets its default.
Settings Load(const ModelDescription& modelDescription);
void Save(const ModelDescription& modelDescription, const Settings& settings);

}  // namespace StoreToSettings

}  // namespace Common::Model
