#pragma once

#include "engine/core/template.h"

/// Marks an object that the player should find: a sign floats above it, and the HUD points to it.
///
///   <ObjectIndicator indicatorTemplate="quests/marker" position="2"/>
class ObjectIndicator : public engine::Component {
 public:
  std::shared_ptr<engine::Template> indicatorTemplate;
  float position = 10;  // the height of the floating marker above the object, in local units
  float scale = 2;
  DESCRIBE(ObjectIndicator, engine::Component, indicatorTemplate, position, scale)
  REQUIRED(indicatorTemplate)

  void OnStart() override;
};
