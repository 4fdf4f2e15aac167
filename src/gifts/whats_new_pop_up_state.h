#pragma once

#include "engine/canvas/image.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/whats_new_module.h"

/// A picture and a few words about something new.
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
  engine::Ref<FeatureElement> featureElementTemplate;  // switched off in the view, and copied
  engine::Ref<engine::Object> newFeaturesContent;
  DESCRIBE(WhatsNewPopUpStateConnector, UIConnector, featuresConfig, featureElementTemplate,
           newFeaturesContent)
  REQUIRED(featuresConfig, featureElementTemplate, newFeaturesContent)
};
DESCRIBE_ENUM_IN(WhatsNewPopUpStateConnector, FeatureType, ACHIEVEMENTS, CRAFTING, FISHING, IMPROVE,
                 MODE, MULTIPLAYER, NEWWORLDS, PETS, CLOTHES, GIFTS, VEHICLES)

/// Opens over the title once in a version, and tells what it brings. To a new player all is new: he
/// is told nothing.
class WhatsNewPopUpState : public PellmorUIState<WhatsNewPopUpStateConnector> {
 public:
  DESCRIBE(WhatsNewPopUpState, PellmorUIState<WhatsNewPopUpStateConnector>)

  /// In this run.
  bool wasOpen() const { return wasOpen_; }

  bool hasBackground() const override { return false; }
  void OnGui() override;
  void StartState(const StartParameterPtr& parameter) override;
  World world() const override { return {.drawn = true}; }  // that of the title goes on

 private:
  bool wasOpen_ = false;
};

}  // namespace States
