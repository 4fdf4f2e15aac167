/*
 * Turns a quest type into the title and description that the player reads. Both public functions
 * go through Translated(), which builds a translation key from the type's name and passes the
 * English text along with it. The English table is indexed by the numeric value of the type, so
 * its rows must stay in the order of QuestType.
 */
#include "quests/quest_texts.h"

#include <algorithm>
#include <array>

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"

namespace {
struct QuestText {
  const char *title, *description;
};

/// The English texts, indexed by QuestType.
constexpr std::array English = std::to_array<QuestText>({
    {"Gather blocks", "Gather {0} {resource|resources}"},
    {"Place blocks", "Place {0} {block|blocks}"},
    {"Gather resources", "Gather {0} {resource|resources}"},
    {"Place blocks", "Place {0} {block|blocks}"},
    {"Ride an animal", "Ride {0} m on an animal"},
    {"Fly", "Fly {0} m"},
    {"Walk", "Walk {0} m"},
    {"Tame animals", "Tame {0} {animal|animals}"},
    {"Pet animals", "Pet animals {0} {time|times}"},
    {"Tame animals", "Tame {0} {animal|animals}"},
    {"Destroy", "Destroy {0} {block|blocks}"},
    {"Fall", "Fall from a height of {0} m"},
    {"Reach a height", "Reach a height of {0} m"},
    {"Unlock recipes", "Unlock {0} {recipe|recipes}"},
    {"Travel in a vehicle", "Travel {0} m in a vehicle"},
    {"Kill", "Kill {0} {enemy|enemies}"},
    {"Go fishing", "Go fishing {0} {time|times}"},
    {"Unlock the silver rod", "Unlock the silver rod"},
    {"Fish from a boat", "Catch fish from a boat"},
    {"Fish from a motorboat", "Catch fish from a motorboat"},
    {"Catch a legendary fish", "Catch a legendary fish"},
    {"Catch an epic fish", "Catch an epic fish"},
    {"Catch a rare fish", "Catch a rare fish"},
    {"Catch a marlin", "Catch a marlin"},
    {"Catch an octopus", "Catch an octopus"},
    {"Catch a stingray", "Catch a stingray"},
    {"Collect points", "Reach {0} {point|points} in your collection"},
    {"Chat", "Chat {0} {time|times}"},
    {"Chat with different people", "Chat with {0} {person|people}"},
    {"Be friendly", "Be friendly {0} {time|times}"},
    {"Be friendly to different people", "Be friendly to {0} {person|people}"},
    {"Make friends", "Make friends {0} {time|times}"},
    {"Make new friends", "Make {0} new {friend|friends}"},
    {"Play an instrument", "Play an instrument {0} {time|times}"},
    {"Swim", "Swim {0} m"},
    {"Jump", "Jump {0} {time|times}"},
    {"Find treasure", "Find {0} {treasure|treasures}"},
    {"Buy clothes", "Buy {0} {piece|pieces} of clothing"},
    {"Craft items", "Craft {0} {item|items}"},
    {"Dance", "Dance {0} {time|times}"},
    {"Craft items", "Craft {0} {item|items}"},
    {"Fish from a yacht", "Catch fish from a yacht"},
    {"Fish from a fishing boat", "Catch fish from a fishing boat"},
    {"Fish from a tourist boat", "Catch fish from a tourist boat"},
    {"Level up", "Get {0} more {level|levels}"},
});
// GetXLevel is 44, so the table must have 45 rows. This checks the count only: two swapped rows
// would still compile and give quests the wrong text.
static_assert(English.size() == int(QuestType::GetXLevel) + 1);

// `english` picks the member of the row, so titles and descriptions share one lookup. GetXLevel
// with the prefix "quests.title." gives the key "quests.title.getxlevel" and the English text
// "Level up".
std::string Translated(const char* key, QuestType type, const char* QuestText::*english) {
  const auto index = std::size_t(type);
  // A negative type has become a huge index by the cast, so this one comparison rejects values on
  // both sides of the table. They give an empty text.
  if (index >= English.size()) return "";
  std::string name(engine::NameOf(type));
  // The parameter is unsigned because std::tolower is undefined for negative characters.
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  return Common::Managers::TranslationsManager::GetText(key + name, English[index].*english);
}
}  // namespace

std::string QuestTexts::GetQuestTitle(QuestType type) {
  return Translated("quests.title.", type, &QuestText::title);
}

// The number is filled in after translation, so a translated text can have its own placeholder
// position.
std::string QuestTexts::GetQuestDescription(QuestType type, int valueToSet) {
  return Common::Utils::FillIn(Translated("quests.description.", type, &QuestText::description),
                               valueToSet);
}
