// Reads all that somebody needs for a talk, in small steps, so that a bar can show how far it is:
//
//   auto bot = ChatBotLoader::get().CreateAndGetBot();
//   while (ChatBotLoader::get().loadingPercentage() < 1) ChatBotLoader::get().LoadNextStep();
#pragma once

#include <map>
#include <memory>

#include "chatbot/chatbot_mobile_web.h"

class ChatBotLoader {
 public:
  static constexpr const char* CONFIG_DIR = "AIMLConfig/";

  /// The one of the game.
  static ChatBotLoader& get();

  /// The same one every time, and empty until it is loaded.
  std::shared_ptr<ChatbotMobileWeb> CreateAndGetBot();
  /// Throws std::runtime_error if a text can't be read; the next call tries it again.
  void LoadNextStep();
  float loadingPercentage() const;

  /// Of a file in AIMLConfig/. Throws std::runtime_error if there is none.
  static std::string GetSettingContent(const std::string& name);

 private:
  std::shared_ptr<ChatbotMobileWeb> bot_;
  std::size_t botLoadingStepIndex_ = 0;
};

/// Gives a person his own tastes, out of SettingsVariations.json: always the same ones for a seed.
namespace ChatBotData {
void Create(bool male, int seed, Verbolt::SettingsDictionary& dictionary);
}
