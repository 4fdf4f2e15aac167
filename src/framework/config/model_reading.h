// From a JSON text to typed settings, and from there to the store and back.
#pragma once

#include "common/core/json.h"
#include "framework/config/model_description.h"

namespace Common::Model {

/// A JSON object whose members are texts, numbers and booleans becomes settings. Each value gets
/// the type that its key is declared with; that of an undeclared key is a text.
namespace JSONToSettings {

using Utils::JSONValue;

/// None, with a warning, if the value is no object. A member that is not of its key's type is
/// reported and left out.
std::optional<Settings> ParseTwoStepsTranslations(const JSONValue& jsonSettings,
                                                  const ModelDescription& jsonDescription);
/// The same; warns of undeclared keys, too.
std::optional<Settings> ParseGetContentModel(const JSONValue& jsonSettings,
                                             const ModelDescription& jsonDescription);

// Throw std::invalid_argument for a text that is none. The decimal point is ".", a "," between
// digits is passed over. A boolean may be a number.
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

/// Settings of that identifier were saved once.
bool HasSavedModelDataFor(const ModelDescription& modelDescription);
/// The declared keys. One that the store lacks has its default.
Settings Load(const ModelDescription& modelDescription);
void Save(const ModelDescription& modelDescription, const Settings& settings);

}  // namespace StoreToSettings

}  // namespace Common::Model
