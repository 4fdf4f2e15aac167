#pragma once

#include "engine/device.h"
#include "framework/config/model_module.h"

/// What is new in this version of the game: content/setting/whats-new.json.
class WhatsNewModule : public Common::Managers::ModelModule {
 public:
  const Setting<int> GetNewFeaturesCount{this, Prefix() + "count", 0};
  // For features from 1 up to that count
  const SettingSeries<std::string> GetNewFeatureIconType{this, Prefix() + "icontype.{0}", Most, ""};
  /// In English.
  const SettingSeries<std::string> GetNewFeatureText{this, Prefix() + "text.{0}", Most, ""};

 private:
  static constexpr int Most = 10;
  static std::string Prefix() {
    return "whatsnew.features." + engine::Device::ApplicationVersion() + ".";
  }
};
