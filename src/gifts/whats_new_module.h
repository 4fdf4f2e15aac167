#pragma once

#include "engine/device.h"
#include "framework/config/model_module.h"

/// The list of what is new in this version of the game, from content/setting/whats-new.json.
class WhatsNewModule : public Common::Managers::ModelModule {
 public:
  const Setting<int> GetNewFeaturesCount{this, Prefix() + "count", 0};
  /// The name of the FeatureType that chooses a feature's icon. Features are numbered from 1.
  const SettingSeries<std::string> GetNewFeatureIconType{this, Prefix() + "icontype.{0}", Most, ""};
  /// A feature's English text.
  const SettingSeries<std::string> GetNewFeatureText{this, Prefix() + "text.{0}", Most, ""};

 private:
  static constexpr int Most = 10;
  static std::string Prefix() {
    return "whatsnew.features." + engine::Device::ApplicationVersion() + ".";
  }
};
