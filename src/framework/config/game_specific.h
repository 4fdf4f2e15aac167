// Components and settings for the variants of the game. ConnectionInfoManager's gameName names the
// running variant.
#pragma once

#include "engine/core/object.h"
#include "engine/core/resources.h"
#include "framework/config/settings.h"

/// Sets the colour of its object's Image or Text for the running variant, then removes itself.
///
///   <GameSpecificColorChanger> <gameSpecificColors gameName="pebblewick" color="#FFAA00"/> ...
class GameSpecificColorChanger : public engine::Component {
 public:
  enum class TargetType { Image, Text };
  struct TargetObjectConfiguration {
    std::string gameName;
    engine::Color color;
    TargetType target = TargetType::Image;
    DESCRIBE(TargetObjectConfiguration, void, gameName, color, target)
  };
  /// The colours by game variant. If several entries name the running variant, the last one wins.
  std::vector<TargetObjectConfiguration> gameSpecificColors;
  DESCRIBE(GameSpecificColorChanger, engine::Component, gameSpecificColors)

  void UpdateColor();
  void OnCreated() override;
};
DESCRIBE_ENUM_IN(GameSpecificColorChanger, TargetType, Image, Text)

/// Shows the objects that are listed for the running variant of the game, and hides the others. If
/// none is listed for it, the first one for "common" is shown.
class GameSpecificObjectChanger : public engine::Component {
 public:
  struct ObjectConfiguration {
    engine::Ref<engine::Object> obj;
    std::vector<std::string> gameNames;
    DESCRIBE(ObjectConfiguration, void, obj, gameNames)
  };
  std::vector<ObjectConfiguration> configurations;
  DESCRIBE(GameSpecificObjectChanger, engine::Component, configurations)

  void OnCreated() override;
};

/// Reads the settings of each variant of the game from the text resource "RuntimeTarskData".
namespace TarskFiles {
/// Returns the variant's settings, which are empty if it has none.
Common::Model::Settings GetSettingsForGame(std::string_view game);
}  // namespace TarskFiles

/// Build information that packaging tools leave in the resource "RuntimePlayerSettings".
struct RuntimePlayerSettings : engine::DataRecord {
  std::string bundleVersion, bundleIdentifier;
  int androidBundleVersionCode = 0;
  std::string iPhoneBundleIdentifier;
  DESCRIBE(RuntimePlayerSettings, void, bundleVersion, bundleIdentifier, androidBundleVersionCode,
           iPhoneBundleIdentifier)

  /// Loads the resource "RuntimePlayerSettings". Logs an error and returns null if it is missing.
  static std::shared_ptr<RuntimePlayerSettings> get();
};
