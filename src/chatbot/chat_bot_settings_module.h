#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the talk with villagers.
class ChatBotSettingsModule : public ModelModule {
 public:
  const Setting<bool> IsChatBotEnabled{this, "chatbot.enabled", true};
};

}  // namespace Common::Managers
