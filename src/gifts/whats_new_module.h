#pragma once

#include "engine/device.h"
#include "framework/config/model_module.h"

/// The list of what is new in this version of the game, from content/setting/whats-new.json. It has
/// at most ten entries.
class WhatsNewModule : public Common::Managers::ModelModule {
 public:
  const Setting<int> GetNewFeaturesCount{this, Prefix() + "count", 0};
  /// For each entry of the "what's new" list, numbered from 1: the name of the FeatureType that
  /// chooses the entry's icon.
  const SettingSeries<std::string> GetNewFeatureIconType{this, Prefix() + "icontype.{0}",
                                                         MaxEntries + 1, ""};
  /// The English text of each entry of the "what's new" list.
  const SettingSeries<std::string> GetNewFeatureText{this, Prefix() + "text.{0}", MaxEntries + 1,
                                                     ""};

 private:
  static constexpr int MaxEntries = 10;
  static std::string Prefix() {
    return "whatsnew.features." + engine::Device::ApplicationVersion() + ".";
  }
};
