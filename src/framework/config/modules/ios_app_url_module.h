/*
 * Declares a single text setting, a link that is empty by default.
 */
#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

class IOSAppURLModule : public ModelModule {
 public:
  const Setting<std::string> GetiOSAppURL{this, "ios.app.url", ""};
};

}  // namespace Common::Managers
