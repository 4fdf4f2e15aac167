/*
 * Builds the rows of the quest panel from the manager's active quests. Init takes a copy of them,
 * and Fill sorts that copy and hands it to the base class, which calls back for each row to set
 * its text and pictures.
 */
#include "quests/adventure/fill_quest_descriptions_fragment.h"

#include "quests/adventure/adventure_quest_manager.h"
#include "quests/adventure/adventure_words.h"
#include "quests/quest_ui_element.h"

namespace States {

using QuestSystems::Adventure::EQuestState;
using QuestSystems::Adventure::QuestDataItem;

REGISTER_COMPONENT(FillQuestDescriptionsFragment)

void FillQuestDescriptionsFragment::Init(std::shared_ptr<FragmentStartParameter> parameter) {
  FillScrollListFragment::Init(std::move(parameter));
  Fill(Common::Managers::Manager::Get<AdventureQuestManager>().GetActiveQuestsCopy());
}

void FillQuestDescriptionsFragment::Fill(std::vector<QuestDataItem> quests) {
  // Set on each fill in both directions, so the hint also disappears when the list is no longer
  // empty.
  if (nothingYet) nothingYet->SetActive(quests.empty());
  // Compares the enum values, so a state with a greater value comes first. The stable sort keeps
  // the manager's order among quests in the same state.
  std::ranges::stable_sort(quests, std::greater(), &QuestDataItem::questState);
  FillScrollListFragment::Fill(quests, [&](engine::Object& object, const QuestDataItem& quest) {
    auto* element = object.Get<QuestDescriptionElement>();
    if (!element) return;
    const bool isFulfilled = quest.questState == EQuestState::afterDone;
    element->description->translationKey = isFulfilled
                                               ? quest.GenerateEndDescriptionTranslationKey()
                                               : quest.GenerateDescriptionTranslationKey();
    // The default text covers keys that have no translation, since AdventureWords falls back to
    // English. Key and default must both be set before ForceRefresh, which updates the shown text.
    element->description->defaultText = AdventureWords::Get(element->description->translationKey);
    element->description->ForceRefresh();
    element->speaker->sprite = engine::Load<engine::Sprite>("mobs/icons/" + quest.questName);
    element->image->sprite = isFulfilled ? finishedQuest : unfinishedQuest;
  });
}

}  // namespace States
