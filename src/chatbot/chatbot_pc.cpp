/*
 * Sets up a chatbot from plain files, and keeps the player's facts in Brain.xml.
 */
#include "chatbot/chatbot_pc.h"

#include <fstream>
#include <sstream>

#include "engine/core/log.h"
#include "engine/device.h"

ChatbotPC::ChatbotPC(const std::filesystem::path& folder)
    : Chatbot(UserId),
      pathToUserSettings(std::filesystem::path(engine::Device::DataFolder()) / "Brain.xml") {
  bot.MyPath = folder;
  // Needs MyPath, and must run before the calls to Folder below, which look up settings.
  bot.loadSettings();
  const std::filesystem::path config = bot.Folder("configdirectory");
  LoadGuard(Verbolt::ReadFile(config / "Words.xml"), Verbolt::ReadFile(config / "Safety.xml"),
            Verbolt::ReadFile(config / "Clues.txt"));
  std::istringstream rules(Verbolt::ReadFile(bot.Folder("aimldirectory") / "AIMLGraph.txt"));
  bot.RuleGraph.LoadFromStream(rules);
  // The base class built myUser before the default predicates were read, so it takes them now.
  myUser.LoadDefaultPredicates();
}

void ChatbotPC::SaveBrain() const {
  try {
    // The facts go into a second file, which replaces Brain.xml only when it is complete.
    const std::filesystem::path draft = pathToUserSettings.string() + ".new";
    std::filesystem::create_directories(draft.parent_path());
    // Flushing brings out write errors here, and the temporary stream is closed before the file is
    // renamed.
    if (!(std::ofstream(draft) << Facts()).flush())
      throw std::runtime_error(draft.string() + " can't be written");
    std::filesystem::rename(draft, pathToUserSettings);
  } catch (const std::exception& error) {
    engine::Log::Warning("Brain not saved: ", error.what());
  }
}

void ChatbotPC::LoadBrain() {
  try {
    SetFacts(Verbolt::ReadFile(pathToUserSettings));
  } catch (const std::exception& error) {
    engine::Log::Warning("Brain not loaded: ", error.what());
  }
}
