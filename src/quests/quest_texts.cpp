#include "quests/quest_texts.h"

#include <algorithm>
#include <array>

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"

namespace {
struct Words {
  const char *title, *description;
};

/// In the order of the kinds.
constexpr std::array English = std::to_array<Words>({
    {"Gather blocks", "Gather {0} resources"},
    {"Place blocks", "Place {0} blocks"},
    {"Gather resources", "Gather {0} resources"},
    {"Place blocks", "Place {0} blocks"},
    {"Ride an animal", "Travel {0} ft. on mount"},
    {"Fly", "Fly {0} ft."},
    {"Walk", "Walk {0} ft."},
    {"Tame animals", "Tame {0} animals"},
    {"Pet animals", "Pet animals {0} times"},
    {"Tame animals", "Tame {0} animals"},
    {"Destroy", "Destroy {0} blocks"},
    {"Fall", "Fall from {0} ft."},
    {"Reach.", "Reach {0} ft."},
    {"Unlock recipes", "Unlock {0} recipes"},
    {"Travel in a vehicle", "Travel {0} ft. in a vehicle"},
    {"Kill", "Kill enemies {0} times"},
    {"Go fish", "Go fish {0} times"},
    {"Unlock sliver rod.", "Unlock sliver rod."},
    {"Catch fish being on boat.", "Catch fish being on boat."},
    {"Catch fish being on motorboat.", "Catch fish being on motorboat."},
    {"Catch legendary fish.", "Catch legendary fish."},
    {"Catch epic fish.", "Catch epic fish."},
    {"Catch rare fish.", "Catch rare fish."},
    {"Catch Marlin.", "Catch Marlin."},
    {"Catch Octopus.", "Catch Octopus."},
    {"Catch Stingray.", "Catch Stingray."},
    {"Collection points value.", "Collection points value."},
    {"Chat.", "Chat {0} times."},
    {"Chat with diffrent people", "Chat with {0} people."},
    {"Be Friendly", "Be Friendly {0} times."},
    {"Be Friendly to diffrent people", "Be Friendly to {0} people."},
    {"Date", "Date {0} times."},
    {"Date with diffrent people", "Date with {0} people."},
    {"Play instrument", "Play instrument {0} times."},
    {"Swim", "Swim {0} ft."},
    {"Jump", "Jump {0} times."},
    {"Find Treasure", "Find {0} Treasures."},
    {"Buy clothes", "Buy {0} clothes."},
    {"Craft item", "Craft {0} times."},
    {"Dance", "Dance {0} times"},
    {"Craft item", "Craft {0} items."},
    {"Catch fish being on sailboat.", "Catch fish being on sailboat."},
    {"Catch fish being on fishingboat.", "Catch fish being on fishingboat."},
    {"Catch fish being on touristboat.", "Catch fish being on touristboat."},
    {"Get level", "Get {0} more levels."},
});
static_assert(English.size() == int(QuestType::GetXLevel) + 1);

std::string Translated(const char* key, QuestType type, const char* Words::*english) {
  const auto place = std::size_t(type);
  if (place >= English.size()) return "";
  std::string name(engine::NameOf(type));
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  return Common::Managers::TranslationsManager::GetText(key + name, English[place].*english);
}
}  // namespace

std::string QuestTexts::GetQuestTitle(QuestType type) {
  return Translated("quests.title.", type, &Words::title);
}

std::string QuestTexts::GetQuestDescription(QuestType type, int valueToSet) {
  return Common::Utils::FillIn(Translated("quests.description.", type, &Words::description),
                               valueToSet);
}
