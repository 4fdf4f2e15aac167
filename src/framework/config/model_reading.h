// Converts JSON texts to typed settings, and saves settings in the store.
#pragma once

#include "common/core/json.h"
#include "framework/config/model_description.h"

namespace Common::Model {

/// A JSON object whose members are texts, numbers and booleans becomes settings. Each value gets
/// the type that its key is declared with; that of an undeclared key is a text.
namespace JSONToSettings {

using Utils::JSONValue;

/// Converts a JSON object to settings of the declared types; undeclared keys become texts. A member
/// of the wrong type is logged and left out. Returns nothing if the value is no object.
std::optional<Settings> ParseTwoStepsTranslations(const JSONValue& jsonSettings,
                                                  const ModelDescription& jsonDescription);
/// Converts a JSON object to settings of the declared types; undeclared keys become texts, with a
/// warning. Returns nothing if the value is no object.
std::optional<Settings> ParseGetContentModel(const JSONValue& jsonSettings,
                                             const ModelDescription& jsonDescription);

// Parse a setting's text, and throw std::invalid_argument if it is malformed. In a float the
// decimal point is ".", and any "," is ignored. A boolean may be an integer.
int ParseInt(std::string_view text);
float ParseFloat(std::string_view text);
bool ParseBool(std::string_view text);

/// Logs a JSON value's type and content, and those of each element if it is a list.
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
