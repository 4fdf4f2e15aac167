#pragma once

#include "engine/core/object.h"

/// Makes the Button on the same object close the top screen.
class ReturnButton : public engine::Component {
 public:
  DESCRIBE(ReturnButton, engine::Component)
  void OnStart() override;
};
