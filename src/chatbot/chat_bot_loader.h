// Loads the chatbot's settings and rules in small steps, so that a bar can show the progress:
//
//   auto bot = ChatBotLoader::get().CreateAndGetBot();
//   while (ChatBotLoader::get().loadingPercentage() < 1) ChatBotLoader::get().LoadNextStep();
#pragma once

#include <memory>

#include "chatbot/chatbot_mobile_web.h"

class ChatBotLoader {
 public:
  static constexpr const char* CONFIG_DIR = "AIMLConfig/";

  /// Returns the ChatBotLoader that the game uses. Tests make their own.
  static ChatBotLoader& get();

  /// Returns the loader's chatbot, and creates it at the first call. It can answer once all loading
  /// steps have run.
  std::shared_ptr<ChatbotMobileWeb> CreateAndGetBot();
  /// Runs the next loading step; does nothing before CreateAndGetBot or after the last step. Throws
  /// std::runtime_error if a file can't be read; the next call tries that step again.
  void LoadNextStep();
  /// The fraction of the chatbot's loading steps that have run, from 0 to 1.
  float loadingPercentage() const;

  /// Returns the text of a file in AIMLConfig/. Throws std::runtime_error if there is none.
  static std::string GetSettingContent(const std::string& name);

 private:
  std::shared_ptr<ChatbotMobileWeb> bot_;
  std::size_t botLoadingStepIndex_ = 0;
};

namespace ChatBotData {
/// Writes a villager's tastes from SettingsVariations.json into the bot's settings. The same seed
/// always gives the same tastes.
void Create(bool male, int seed, Verbolt::SettingsDictionary& dictionary);
}  // namespace ChatBotData
