#pragma once

#include <filesystem>

#include "chatbot/chatbot.h"

/// A chatbot that needs neither the game's resources nor its store: it loads everything from a
/// folder, and keeps the facts about the player in a file.
///
///   config/   Settings.xml, the files that it names, Words.xml and Safety.xml
///   aiml/     AIMLGraph.txt
///   logs/     the log files, if the setting "islogging" is true
class ChatbotPC : public Chatbot {
 public:
  static constexpr const char* UserId = "consoleUser";

  /// Brain.xml in the player's data folder.
  const std::filesystem::path pathToUserSettings;

  /// Throws std::runtime_error if a file is missing or broken.
  explicit ChatbotPC(const std::filesystem::path& folder);

  // Both log a warning if they fail, and leave the file and the facts as they were.
  void SaveBrain() const;
  void LoadBrain();
};
