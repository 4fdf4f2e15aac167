#pragma once

#include "engine/canvas/image.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/whats_new_module.h"

/// One row of the "What's new" popup: a feature's icon and text.
class FeatureElement : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<TranslateText> text;
  DESCRIBE(FeatureElement, engine::Component, icon, text)
  REQUIRED(icon, text)
};

namespace States {

class WhatsNewPopUpStateConnector : public UIConnector {
 public:
  enum class FeatureType {
    ACHIEVEMENTS,
    CRAFTING,
    FISHING,
    IMPROVE,
    MODE,
    MULTIPLAYER,
    NEWWORLDS,
    PETS,
    CLOTHES,
    GIFTS,
    VEHICLES
  };
  struct Feature {
    FeatureType type = FeatureType::IMPROVE;
    std::shared_ptr<engine::Sprite> icon;
    DESCRIBE(Feature, void, type, icon)
  };
  std::vector<Feature> featuresConfig;
  engine::Ref<FeatureElement> featureElementTemplate;  // an inactive row, copied for each feature
  engine::Ref<engine::Object> newFeaturesContent;
  DESCRIBE(WhatsNewPopUpStateConnector, UIConnector, featuresConfig, featureElementTemplate,
           newFeaturesContent)
  REQUIRED(featuresConfig, featureElementTemplate, newFeaturesContent)
};
DESCRIBE_ENUM_IN(WhatsNewPopUpStateConnector, FeatureType, ACHIEVEMENTS, CRAFTING, FISHING, IMPROVE,
                 MODE, MULTIPLAYER, NEWWORLDS, PETS, CLOTHES, GIFTS, VEHICLES)

/// The "What's new" popup. It opens over the title once for each version, but not in the game's
/// very first run.
class WhatsNewPopUpState : public PellmorUIState<WhatsNewPopUpStateConnector> {
 public:
  DESCRIBE(WhatsNewPopUpState, PellmorUIState<WhatsNewPopUpStateConnector>)

  /// True if the "What's new" popup was shown during this run of the game.
  bool wasOpen() const { return wasOpen_; }

  bool hasBackground() const override { return false; }
  void OnGui() override;
  void StartState(const StartParameterPtr& parameter) override;
  World world() const override { return {.drawn = true}; }  // keeps the title's scenery drawn

 private:
  bool wasOpen_ = false;
};

}  // namespace States
