#pragma once

#include "engine/device.h"
#include "framework/config/model_module.h"

/// The features that are new in this version of the game.
class WhatsNewModule : public Common::Managers::ModelModule {
 public:
  const Setting<int> GetNewFeaturesCount{this, Prefix() + ".count", 0};
  /// For features from 1 up to that count.
  const std::string& GetNewFeatureIconType(int n) const {
    return settings().GetString(keyNewFeatureIconType(n));
  }

 private:
  static std::string Prefix() {
    return "whatsnew.features." + engine::Device::ApplicationVersion();
  }
  static std::string keyNewFeatureIconType(int n) {
    return Prefix() + ".icontype." + std::to_string(n);
  }
};
