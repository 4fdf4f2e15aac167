#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Whether creatures talk.
class ChatBotSettingsModule : public ModelModule {
 public:
  const Setting<bool> IsChatBotEnabled{this, "chatbot.enabled", true};
  const Setting<bool> IsWebChatBotEnabled{this, "chatbot.web.enabled", false};
  const Setting<float> TimeoutForWeb{this, "chatbot.web.timeout", 8};  // seconds
};

}  // namespace Common::Managers
