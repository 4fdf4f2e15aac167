/*
 * Collects facts about the running game and stores them as texts in the predicates of the
 * chatbot's user. Small helpers each look up one fact, and those for the world, the quest and the
 * pet return an empty text if their manager or the thing itself is missing. TellKnownThings calls
 * them all and writes every predicate each time.
 */
#include "chatbot/known_things.h"

#include "engine/core/utf.h"
#include "mobs/pets/pet_manager.h"
#include "player/progress/player_quests.h"
#include "ports/soft_currency.h"
#include "quests/quest_manager.h"
#include "quests/quest_texts.h"
#include "sky/sun_controller.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager;

namespace {
// Both point to string literals, so a copy can be returned freely.
struct Sky {
  const char *hour, *look;
};

// Night is asked of the sun itself, before the limits are compared. Without a sun the time is
// Noon, which isn't below Noon, so it is "day" with a blue sky.
Sky SkyNow() {
  constexpr float Noon = 0.42f, Afternoon = 0.7f;
  const SunController* sun = SunController::Current();
  const float time = sun ? sun->currentTimeOfDay() : Noon;
  if (sun && sun->IsNight()) return {"night", "dark and full of stars"};
  if (time < Noon) return {"morning", "clear and fresh"};
  if (time < Afternoon) return {"day", "blue, with a few lazy clouds"};
  return {"evening", "golden, for the sun is on her way to bed"};
}

std::string Land() {
  if (!Manager::Contains<SavedWorldManager>()) return {};
  const auto world = Manager::Get<SavedWorldManager>().GetLoadedWorld();
  return world ? world->name : std::string();
}

// Takes the first quest in the list that isn't ready to be claimed, and adds the target's name
// after a colon if it has one.
std::string Wish() {
  if (!Manager::Contains<QuestManager>()) return {};
  const auto& quests = Manager::Get<QuestManager>().GetCurrentWorldQuests();
  const auto open = std::ranges::find_if_not(
      quests, [](const Quest& quest) { return PlayerQuests::get().IsReadyForClaim(quest); });
  if (open == quests.end()) return {};
  const std::string what = QuestManager::GetTargetName(*open);
  return QuestTexts::GetQuestDescription(open->type, open->stepsNeeded) +
         (what.empty() ? "" : ": " + what);
}

std::string Pet() {
  const Pettable* pet =
      Manager::Contains<PetManager>() ? Manager::Get<PetManager>().currentPet() : nullptr;
  return pet ? engine::Utf::ToLower(pet->KindName()) : std::string();
}
}  // namespace

void TellKnownThings(const Pettable& person, Chatbot& chatbot) {
  Verbolt::SettingsDictionary& predicates = chatbot.myUser.Predicates;
  const Sky sky = SkyNow();
  predicates.addSetting("hour", sky.hour);
  predicates.addSetting("weather", sky.look);
  // The world's name. The player may have typed it, so it is checked for private facts.
  const std::string land = Land();
  // A name that is refused looks to the rules just like no world at all.
  predicates.addSetting("land", chatbot.MayKeep(land) ? land : "");
  predicates.addSetting("wish", Wish());
  predicates.addSetting("pet", Pet());
  const int coins = SoftCurrency::get().GetSoftCurrency();
  // Zero is written as an empty text, not as "0", so that rules can treat it as having none.
  predicates.addSetting("coins", coins > 0 ? std::to_string(coins) : "");
  predicates.addSetting("met", person.chatbotHistory().empty() ? "" : "yes");
}
