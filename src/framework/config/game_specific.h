// What differs between the variants of the game, by ConnectionInfoManager's gameName.
#pragma once

#include "engine/core/object.h"
#include "engine/core/resources.h"
#include "framework/config/settings.h"

/// Gives the Image or Text of its object the colour of the variant, and goes away.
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
  std::vector<TargetObjectConfiguration> gameSpecificColors;  // the last one that fits counts
  DESCRIBE(GameSpecificColorChanger, engine::Component, gameSpecificColors)

  void UpdateColor();
  void OnCreated() override;
};
DESCRIBE_ENUM_IN(GameSpecificColorChanger, TargetType, Image, Text)

/// Shows the objects of the variant and hides the others. Where no object belongs to the variant,
/// the first one for "common" is shown.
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

/// Settings of each variant, in the text resource "RuntimeTarskData".
namespace TarskFiles {
/// Empty for a variant that has none.
Common::Model::Settings GetSettingsForGame(std::string_view game);
}  // namespace TarskFiles

/// What the tools that packed the game noted about it, in the resource "RuntimePlayerSettings".
struct RuntimePlayerSettings : engine::DataRecord {
  std::string bundleVersion, bundleIdentifier;
  int androidBundleVersionCode = 0;
  std::string iPhoneBundleIdentifier;
  DESCRIBE(RuntimePlayerSettings, void, bundleVersion, bundleIdentifier, androidBundleVersionCode,
           iPhoneBundleIdentifier)

  /// None, with an error in the log, if they left no note.
  static std::shared_ptr<RuntimePlayerSettings> get();
};
