#pragma once

#include "engine/core/object.h"

/// The button beside it closes the screen on top.
class ReturnButton : public engine::Component {
 public:
  DESCRIBE(ReturnButton, engine::Component)
  void OnStart() override;
};
