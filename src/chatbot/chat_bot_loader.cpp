/*
 * Loads the chatbot through a fixed table of steps, one for each call of LoadNextStep, so that the
 * caller can draw frames in between. CreateAndGetBot makes the bot, and a step index shared with
 * loadingPercentage marks how far loading has come. The settings for a single villager come later:
 * ChatBotData::Create picks them by a seed from a file of variations that is read once.
 */
#include "chatbot/chat_bot_loader.h"

#include <array>
#include <cstdlib>
#include <sstream>
#include <stdexcept>

#include "common/core/json.h"
#include "engine/core/resources.h"
#include "engine/device.h"
#include "framework/managers/connection_info_manager.h"

namespace {
using Step = void (*)(ChatbotMobileWeb&);

template <Verbolt::SettingsDictionary Verbolt::Bot::*table>
void Read(ChatbotMobileWeb& chatbot, const char* name) {
  (chatbot.bot.*table).loadSettings(ChatBotLoader::GetSettingContent(name));
}

// The size must equal the number of lambdas. With fewer lambdas the last entries would be null
// pointers, which LoadNextStep would call.
constexpr std::array<Step, 11> loadingActions{
    [](auto& one) {
      Read<&Verbolt::Bot::GlobalSettings>(one, "Settings");
      one.bot.SetUpLog(engine::Device::DataFolder() + "/logs");
    },
    [](auto& one) { Read<&Verbolt::Bot::GenderSubstitutions>(one, "GenderSubstitutions"); },
    [](auto& one) { Read<&Verbolt::Bot::Person2Substitutions>(one, "Person2Substitutions"); },
    [](auto& one) { Read<&Verbolt::Bot::PersonSubstitutions>(one, "PersonSubstitutions"); },
    [](auto& one) { Read<&Verbolt::Bot::Substitutions>(one, "Substitutions"); },
    [](auto& one) { Read<&Verbolt::Bot::DefaultPredicates>(one, "DefaultPredicates"); },
    [](auto& one) { one.bot.loadSplittersXml(ChatBotLoader::GetSettingContent("Splitters")); },
    [](auto& one) {
      one.LoadGuard(ChatBotLoader::GetSettingContent("Words"),
                    ChatBotLoader::GetSettingContent("Safety"),
                    ChatBotLoader::GetSettingContent("Clues"));
    },
    [](auto& one) {
      const auto rules = engine::LoadText("AIMLGraph");
      if (!rules) throw std::runtime_error("There is no AIMLGraph");
      std::istringstream lines(*rules);
      // A step that threw runs again at the next call, so the graph starts empty instead of
      // keeping half-read rules.
      one.bot.RuleGraph = {};
      one.bot.RuleGraph.LoadFromStream(lines);
    },
    [](auto& one) { one.myUser.LoadDefaultPredicates(); },
    [](auto& one) { one.LoadBrain(); },
};

struct SettingsVariation {
  using Choices = Common::Utils::OrderedMap<std::string, std::vector<std::string>>;
  Choices both, male, female;
  DESCRIBE(SettingsVariation, void, both, male, female)
};

// Prefers a file whose name ends in the current game's name, and falls back to the common one. The
// result is static, so a later change of the game's name has no effect.
const SettingsVariation& Variations() {
  static const SettingsVariation variations = [] {
    using Common::Managers::ConnectionInfoManager, Common::Managers::Manager;
    const std::string path = std::string(ChatBotLoader::CONFIG_DIR) + "SettingsVariations";
    std::optional<std::string> text;
    if (Manager::Contains<ConnectionInfoManager>())
      text = engine::LoadText(path + "_" + Manager::Get<ConnectionInfoManager>().gameName);
    if (!text) text = engine::LoadText(path);
    const auto read =
        Common::Utils::JSONHelper::Deserialize<SettingsVariation>(text.value_or("{}"));
    // Text that can't be parsed gives empty lists, and then Create changes no setting.
    return read ? *read : SettingsVariation();
  }();
  return variations;
}
}  // namespace

ChatBotLoader& ChatBotLoader::get() {
  static ChatBotLoader loader;
  return loader;
}

std::shared_ptr<ChatbotMobileWeb> ChatBotLoader::CreateAndGetBot() {
  if (!bot_) {
    bot_ = std::make_shared<ChatbotMobileWeb>();
    botLoadingStepIndex_ = 0;
  }
  return bot_;
}

void ChatBotLoader::LoadNextStep() {
  if (!bot_ || botLoadingStepIndex_ == loadingActions.size()) return;
  loadingActions[botLoadingStepIndex_](*bot_);
  // Comes after the step, so that a step which throws isn't counted.
  ++botLoadingStepIndex_;
}

float ChatBotLoader::loadingPercentage() const {
  // After the last step this is 11 / 11, exactly 1, so callers may compare it with 1.
  return float(botLoadingStepIndex_) / float(loadingActions.size());
}

std::string ChatBotLoader::GetSettingContent(const std::string& name) {
  auto text = engine::LoadText(CONFIG_DIR + name);
  if (!text) throw std::runtime_error(std::string("There is no ") + CONFIG_DIR + name);
  return *text;
}

void ChatBotData::Create(bool male, int seed, Verbolt::SettingsDictionary& dictionary) {
  constexpr long PeopleAlike = 100;
  const long number = std::abs(long(seed));
  auto apply = [&](const SettingsVariation::Choices& choices) {
    // Shifts the choice a little for each setting, so that villagers with near seeds differ in few
    // of them. Seed 250 with three texts takes text 250 / 100 % 3 = 2 for the first setting, but
    // 300 / 100 % 3 = 0 for the one at n = 50.
    long n = 0;
    for (const auto& [name, texts] : choices) {
      if (!texts.empty())
        dictionary.updateSetting(name,
                                 texts[std::size_t((number + n) / PeopleAlike) % texts.size()]);
      // Counts settings without texts too, so that emptying a list doesn't shift the choices after
      // it.
      ++n;
    }
  };
  apply(Variations().both);
  apply(male ? Variations().male : Variations().female);
}
