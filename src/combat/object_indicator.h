#pragma once

#include "engine/core/template.h"

/// On something that the player shall find: a sign floats above it, and the screen points there
/// from afar.
///
///   <ObjectIndicator indicatorTemplate="quests/marker" position="2"/>
class ObjectIndicator : public engine::Component {
 public:
  std::shared_ptr<engine::Template> indicatorTemplate;
  float position = 10;  // units above it
  float scale = 2;
  DESCRIBE(ObjectIndicator, engine::Component, indicatorTemplate, position, scale)
  REQUIRED(indicatorTemplate)

  void OnStart() override;
};
