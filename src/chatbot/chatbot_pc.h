#pragma once

#include <filesystem>

#include "chatbot/chatbot.h"

/// A chatbot that needs neither the game's resources nor its store: it loads everything from a
/// folder, and keeps the facts about the player in a file.
///
///   config/   Settings.xml, the files that it names, Words.xml, Safety.xml and Clues.txt
///   aiml/     AIMLGraph.txt
///   logs/     the log files, if the setting "islogging" is true
class ChatbotPC : public Chatbot {
 public:
  static constexpr const char* UserId = "consoleUser";

  /// The file with the facts about the player: Brain.xml in the player's data folder.
  const std::filesystem::path pathToUserSettings;

  /// Loads the settings, word lists and rules from the folder. Throws std::runtime_error if a file
  /// is missing or broken.
  explicit ChatbotPC(const std::filesystem::path& folder);

  /// Writes the facts about the player to Brain.xml. If that fails, it logs a warning and leaves
  /// the file as it was.
  void SaveBrain() const;
  /// Reads the facts about the player from Brain.xml. If that fails, it logs a warning and keeps
  /// the present ones.
  void LoadBrain();
};
