/*
 * Registers the settings that ChatBotState::IsOffered reads.
 */
#include "chatbot/chat_bot_settings_module.h"

namespace Common::Managers {
REGISTER_MODULE(ChatBotSettingsModule)
}  // namespace Common::Managers
