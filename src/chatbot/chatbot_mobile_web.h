#pragma once

#include "chatbot/chatbot.h"

/// The game's chatbot: ChatBotLoader fills it from content/, and it keeps the facts about the
/// player in the store. All villagers share one. Nothing of a talk leaves the machine.
class ChatbotMobileWeb : public Chatbot {
 public:
  static constexpr const char *UserId = "console.user", *keyUserSettings = "aiml.brain";

  ChatbotMobileWeb() : Chatbot(UserId) {}

  void SaveBrain() const;
  /// Loads the facts about the player from the store. If they are broken, it logs a warning and
  /// keeps the present ones.
  void LoadBrain();
  /// Forgets the facts about the player, both in the store and in this object.
  void ClearBrain();
};
