/*
 * Turns the player's actions into quest progress, and finished quests into announcements and
 * prizes. The callbacks translate events into calls of Advance, which updates the global quests
 * through an index by type and then the current world's quests. PlayerQuests holds the progress;
 * when its setter returns true, the finish handlers announce the quest or the recipes that it
 * opens. A finished world quest stays in the list until ClaimQuest pays and replaces it. Init has
 * to come first, since it fills the index and the rules that worldsQuests works with;
 * OnGameplayStarted then loads the world's quests.
 */
#include "quests/quest_manager.h"

#include <algorithm>
#include <limits>

#include "combat/survival/survival_rank_manager.h"
#include "common/scene/misc.h"
#include "crafting/crafting_manager.h"
#include "economy/abstract_soft_currency_manager.h"
#include "economy/product_model.h"
#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/chest_settings_module.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "interactive/pickups.h"
#include "mobs/pets/pets_list.h"
#include "mobs/spawning/mobs_container.h"
#include "player/inventory/voxel_sprite.h"
#include "player/progress/player_quests.h"
#include "quests/quest_markers.h"
#include "quests/quest_notification.h"
#include "quests/quest_targets.h"
#include "quests/quest_texts.h"
#include "screens/play/play.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::SurvivalRankManager;

REGISTER_COMPONENT(QuestManager)

namespace {
constexpr auto Any = [](const Quest&) { return true; };
// A negative target means that the quest isn't about one particular thing.
constexpr auto AboutNone = [](const Quest& quest) { return quest.Target() < 0; };
auto About(int target) {
  return [target](const Quest& quest) { return quest.Target() == target; };
}
auto By(int amount) {
  return [amount](int steps) { return steps + amount; };
}

// A type that needs no parameter can still have a target, which is then the id of a craftable, as
// with kinds that set craftableObjectTypes.
ParameterType ParameterOf(const Quest& quest) {
  const ParameterType needed = GetNeededParameter(quest.type);
  return needed == ParameterType::None && quest.Target() >= 0 ? ParameterType::Craftable : needed;
}

const WorldsSettingsModule& WorldsSettings() {
  return Gameplay::ModelManager::Of<WorldsSettingsModule>();
}
// The unlimited setting overrides the world's own limit. A world that can't be found gets the
// default limit of WorldData.
int QuestLimit(const std::string& worldId) {
  if (WorldsSettings().AreWorldQuestUnlimited()) return std::numeric_limits<int>::max();
  auto world = Common::Managers::Manager::Get<SavedWorldManager>().GetWorldById(worldId);
  return world ? world->questLimit : WorldData().questLimit;
}
}  // namespace

void QuestManager::Init() {
  globalQuests_ = QuestList::Global();
  questByType_.clear();
  // The index points into globalQuests_->quests, so it must be rebuilt whenever that list is
  // replaced or changed.
  for (const Quest& quest : globalQuests_->quests) questByType_[quest.type].push_back(&quest);
  // These values are matched by position, so their order must follow that of the rules' fields.
  worldsQuests.rules = {QuestKinds::All(),     QuestTargets::InReach,     QuestLimit,
                        QuestTargets::Animals, QuestTargets::KeepSuiting, QuestTargets::StepsLeft,
                        QuestTargets::LandHas};
  // Quests that can't be deserialized give a default QuestsModel, so the previous model doesn't
  // stay in use.
  ZantheCraftModelDownloader::get().parseQuests = [this](const Common::Utils::JSONValue& quests) {
    worldsQuests.model =
        Common::Utils::JSONHelper::Deserialize<QuestsModel>(quests).value_or(QuestsModel());
  };
  Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
  // The progress of quests changes too often to be stored each time, so it is added to the store
  // just before the store is written to disk.
  engine::Store::BeforeWriting().Add(*this, SaveChanges);
}

void QuestManager::OnGameplayStarted() {
  if (!WorldsSettings().AreWorldQuestEnabled()) return;
  worldsQuests.LoadQuestListForWorld(Get<SavedWorldManager>().GetCurrentWorld().uniqueId);
  // The markers depend on the current quests, so they are checked after the list is loaded.
  QuestMarkers::CheckMobsIndicatorState();
}

// Runs before the store is written and on quitting; the check skips saving when no progress has
// changed since.
void QuestManager::SaveChanges() {
  if (PlayerQuests::get().changed()) PlayerQuests::get().SaveToPrefs();
}

// The player's actions

template <class Concerns, class Change>
void QuestManager::Advance(QuestType type, Concerns&& concerns, Change&& change) {
  // Finishing a quest can lead back into Advance, through AnnounceRecipes, while these loops are
  // still running. The finish handlers must therefore not add or remove quests; replacing a quest
  // is left to ClaimQuest.
  PlayerQuests& progress = PlayerQuests::get();
  if (auto kind = questByType_.find(type); kind != questByType_.end())
    for (const Quest* quest : kind->second) {
      // `concerns` may have side effects, as in Meet, where it records the person. It must be
      // called just once for a quest in each pass.
      if (!concerns(*quest)) continue;
      const int steps = progress.GetQuestProgress(quest->id), now = change(steps);
      // An unchanged value isn't set again, so repeated reports of the same height cause no
      // further work.
      if (now != steps && progress.SetQuestProgress(*quest, now)) OnQuestFinish(*quest);
    }
  for (const Quest& quest : GetCurrentWorldQuests()) {
    if (quest.type != type || !concerns(quest)) continue;
    const int steps = progress.GetWorldQuestProgress(quest.GenerateWorldId()), now = change(steps);
    if (now != steps && progress.SetWorldQuestProgress(quest, now)) OnWorldQuestFinish(quest);
  }
}

void QuestManager::IncreaseQuestOfType(QuestType type, int amount) {
  Advance(type, Any, By(amount));
}
void QuestManager::IncreaseQuestOfTypeParametric(QuestType type, int parameter, int amount) {
  Advance(type, About(parameter), By(amount));
}
void QuestManager::IncreaseQuestOfTypeParametric(QuestType type, const std::string& parameter) {
  // Only the first string of the quest is compared; a quest without strings doesn't match.
  auto about = [&](const Quest& quest) {
    return !quest.paramatersString.empty() && quest.paramatersString[0] == parameter;
  };
  Advance(type, about, By(1));
}
void QuestManager::SetQuestOfType(QuestType type, int value) {
  Advance(type, Any, [value](int) { return value; });
}
// Keeps a record instead of a sum: with progress 12, a report of 9 changes nothing and a report of
// 15 sets it to 15.
void QuestManager::SetQuestOfTypeIfBigger(QuestType type, int value) {
  Advance(type, Any, [value](int steps) { return std::max(steps, value); });
}

void QuestManager::OnJump() {
  constexpr double MinInterval = 1;  // seconds; jumps in quicker succession don't count
  const double now = engine::Clock::Time();
  // The interval runs from the last jump that counted. Of jumps at 10.0, 10.6 and 11.2 seconds,
  // the first and third count, because the second doesn't move timeOfLastJump_.
  if (now <= timeOfLastJump_ + MinInterval) return;
  timeOfLastJump_ = now;
  IncreaseQuestOfType(QuestType::JumpXTimes, 1);
}

void QuestManager::OnFall(int height) {
  if (height >= 1) SetQuestOfTypeIfBigger(QuestType::FallX, height);
}

void QuestManager::OnPlayerWalk(engine::vec3 position, float distance, Way way) {
  constexpr float MaxStep = 33;  // units; a longer move is a teleport
  if (distance > MaxStep) return;
  // Indexed by Way below, so the order must match the values of that enum.
  constexpr QuestType Kinds[] = {QuestType::WalkDistance, QuestType::SwimDistance,
                                 QuestType::FlyDistance, QuestType::MountDistance,
                                 QuestType::VehicleDistance};
  // Quests of these types that name a target, such as a certain craftable, are not advanced by
  // plain distance. If no steps are due, the quests aren't searched.
  if (int steps = PlayerQuests::get().CheckIncreaseOfWalkinQuest(way, distance))
    Advance(Kinds[int(way)], AboutNone, By(steps));
  // Rounding down keeps a partly climbed unit from counting: a height of 41.9 reports 41.
  SetQuestOfTypeIfBigger(QuestType::ReachHeight, int(std::floor(position.y)));
}

// One block counts twice over: for quests about any block and for quests about this block.
void QuestManager::OnBlockPut(std::uint16_t block) {
  IncreaseQuestOfType(QuestType::PlaceBlocksAny, 1);
  IncreaseQuestOfTypeParametric(QuestType::PlaceBlocksX, block, 1);
}
void QuestManager::OnBlockDestroyed(std::uint16_t) { IncreaseQuestOfType(QuestType::DestroyX, 1); }

void QuestManager::Meet(int person, QuestType times, QuestType people) {
  IncreaseQuestOfType(times, 1);
  // insert().second is true only for a person not yet in the quest's set. Two chats with person 7
  // add 2 to a quest of type ChatXTimes but 1 to a quest of type ChatXPeople. Each quest has its
  // own set, so a later quest can count the same person again.
  auto isNew = [&](const Quest& quest) {
    return met_[quest.GenerateWorldId()].insert(person).second;
  };
  Advance(people, isNew, By(1));
}
void QuestManager::OnChat(int person) {
  Meet(person, QuestType::ChatXTimes, QuestType::ChatXPeople);
}
void QuestManager::OnPetHuman(int person) {
  Meet(person, QuestType::TalkXTimes, QuestType::TalkXPeople);
}
void QuestManager::OnDateHuman(int person) {
  Meet(person, QuestType::DateXTimes, QuestType::DateXPeople);
}

void QuestManager::OnEnemyKilled() {
  // A kill goes either to the base class or to the survival ranks, not to both from here.
  if (!Contains<SurvivalRankManager>()) return Quests::OnEnemyKilled();
  Get<SurvivalRankManager>().Increase("Kill", 1);
}

void QuestManager::OnQuestFinish(const Quest& quest) {
  // Being on the recipe's list isn't enough: the recipe must also report its quests as passed.
  // This relies on Advance having set the progress before calling this handler.
  AnnounceRecipes([&](const Craftable& recipe) {
    return recipe.isQuestOnList(quest.id) && recipe.IsQuestPassed();
  });
}

void QuestManager::OnWorldQuestFinish(const Quest& quest) {
  QuestMarkers::CheckMobsIndicatorState();
  if (States::IsPlaying())
    QuestNotification::Show("quest.completed", "Quest completed!",
                            QuestTexts::GetQuestDescription(quest.type, quest.stepsNeeded),
                            GetImageFor(quest));
  const int passed = GetQuestCountPassedInWorld(quest.world);
  // The count is compared for equality so that later quests don't announce the recipe again: one
  // that needs 3 quests is announced at 3 and not at 4.
  AnnounceRecipes([&](const Craftable& recipe) {
    return recipe.connectedWorldID == quest.world && recipe.worldQuestNeeded == passed;
  });
}

template <class Opened>
void QuestManager::AnnounceRecipes(Opened&& opened) {
  if (!Contains<CraftingManager>()) return;
  for (const Craftable* recipe : Get<CraftingManager>().GetCraftableList()) {
    if (!opened(*recipe)) continue;
    // The unlock is recorded in the statistics even when the player isn't in play and no
    // notification appears.
    Get<Common::Managers::StatsManager>().ItemUnlocked(recipe->GetStatsCategory(),
                                                       recipe->GetStatsName());
    if (States::IsPlaying())
      QuestNotification::Show("crafting.unlock", "New recipe!", recipe->Title(),
                              recipe->GetGraphic());
    // This goes through Advance again, so a recipe can finish an UnlockBlocks quest, which may in
    // turn announce more recipes.
    IncreaseQuestOfType(QuestType::UnlockBlocks, 1);
  }
}

// World quests

int QuestManager::PrizeOf(const Quest& quest) const {
  if (Contains<AbstractSoftCurrencyManager>()) return quest.prize;
  // Without coins, the quest's own prize is ignored and the chest setting gives the number of
  // resources.
  return Gameplay::ModelManager::Of<Common::Managers::ChestSettingsModule>().GetChestCoins();
}

void QuestManager::Pay(const Quest& quest) {
  if (Contains<AbstractSoftCurrencyManager>())
    return SoftCurrency::get().OnSoftCurrencyChange(quest.prize);
  auto& catalogue = CraftingCatalogue::get();
  // Each round draws anew, so a prize of 4 can be four different resources. A draw that yields
  // nothing is skipped, not repeated.
  for (int i = PrizeOf(quest); i > 0; --i)
    if (auto resource = catalogue.RandomResource()) ResourcePickup(*resource).gather();
}

bool QuestManager::ClaimQuest(const Quest& quest) {
  const auto& quests = GetCurrentWorldQuests();
  // The caller's quest may be an old copy, so it is looked up by id among the current quests.
  // After a claim has replaced it, a second press finds nothing or an unfinished quest and pays
  // nothing.
  auto found = std::ranges::find(quests, quest.id, &Quest::id);
  if (found == quests.end() || !PlayerQuests::get().IsReadyForClaim(*found)) return false;
  // A copy is needed because Replace changes the list that `found` points into, while the prize
  // and the statistics still need the old quest.
  const Quest claimed = *found;
  // Replacing and paying belong together: one without the other would lose the prize or leave the
  // quest open to a second claim.
  engine::Store::Transaction([&] {
    worldsQuests.Replace(claimed);
    Pay(claimed);
  });
  if (Contains<SurvivalRankManager>()) Get<SurvivalRankManager>().Increase("AnyQuest", 1);
  QuestMarkers::CheckMobsIndicatorState();
  // The totals are read after the transaction, so the reported balance includes a prize paid in
  // coins.
  Get<Common::Managers::StatsManager>().OnWorldQuestFinished(
      claimed.world, std::string(engine::NameOf(claimed.type)),
      PlayerQuests::get().totalWorldQuestPassed(), SoftCurrency::get().GetSoftCurrency());
  return true;
}

void QuestManager::ReRollWorldQuest() {
  worldsQuests.GenerateNewQuestList();
  QuestMarkers::CheckMobsIndicatorState();
}

void QuestManager::PassCurrentQuests() {
  // Uses the same finish handler as normal play, so notifications and recipes follow here too.
  for (const Quest& quest : GetCurrentWorldQuests())
    if (PlayerQuests::get().SetWorldQuestProgress(quest, quest.stepsNeeded))
      OnWorldQuestFinish(quest);
}

// The kind must match as well as the number, because block 12 and resource 12 are different
// things. A quest that is done but not yet claimed no longer marks its target.
bool QuestManager::IsThisNotified(int item, ParameterType kind) const {
  return std::ranges::any_of(GetCurrentWorldQuests(), [&](const Quest& quest) {
    return ParameterOf(quest) == kind && quest.Target() == item &&
           !PlayerQuests::get().IsReadyForClaim(quest);
  });
}
bool QuestManager::IsThisBlockNotified(std::uint16_t block) {
  return IsThisNotified(block, ParameterType::Block);
}
bool QuestManager::IsThisResourceNotified(int resource) {
  return IsThisNotified(resource, ParameterType::Resource);
}
bool QuestManager::IsThisCraftableNotified(int craftable) {
  return IsThisNotified(craftable, ParameterType::Craftable);
}
bool QuestManager::IsPauseFragmentNotified(const std::string& panel) {
  auto isIn = [&](const Quest& quest) {
    if (quest.type == QuestType::CraftAny || quest.type == QuestType::CraftOfX)
      return panel == "Crafting";
    if (quest.type != QuestType::PlaceBlocksX) return false;
    // A quest for a certain block marks both the general panel and the one named after the block's
    // category.
    return panel == "Blocks" ||
           panel == engine::NameOf(Dunmarl::Engine::GetVoxelType(quest.Target()).blockCategory);
  };
  return std::ranges::any_of(GetCurrentWorldQuests(), [&](const Quest& quest) {
    return isIn(quest) && !PlayerQuests::get().IsReadyForClaim(quest);
  });
}

// What other features ask about quests

bool QuestManager::IsQuestPassed(const std::vector<int>& questIds) {
  return PlayerQuests::get().IsQuestPassed(questIds);
}

int QuestManager::GetQuestCountPassedInWorld(const std::string& worldId) {
  return PlayerQuests::get().GetQuestCountPassedInWorld(worldId);
}

// Gives 0 for an unknown id and for quests of other types, so callers need no check of their own.
int QuestManager::LevelPrize(int questId) {
  const Quest* quest = GetQuestId(questId);
  return quest && quest->type == QuestType::GetXLevel ? quest->prize : 0;
}

std::string QuestManager::GetQuestDescription(int questId) const {
  const Quest* quest = GetQuestId(questId);
  if (!quest) return "";
  const std::string target = GetTargetName(*quest);
  return QuestTexts::GetQuestDescription(quest->type, quest->stepsNeeded) +
         (target.empty() ? "" : ": " + target);
}

// The pictures come from the rules set in Init. A kind without an entry there, for example one
// left out because of the language, has no picture.
std::shared_ptr<engine::Sprite> QuestManager::GetImage(QuestType kind) const {
  const auto& kinds = worldsQuests.rules.kinds;
  auto found = std::ranges::find(kinds, kind, &QuestKind::questType);
  return found == kinds.end() ? nullptr : found->picture;
}

std::shared_ptr<engine::Sprite> QuestManager::GetImageForQuest(int questId) const {
  const Quest* quest = GetQuestId(questId);
  return quest ? GetImageFor(*quest) : nullptr;
}

// Prefers the picture of the target and falls back to that of the quest type, both when there is
// no target and when the target has no picture.
std::shared_ptr<engine::Sprite> QuestManager::GetImageFor(const Quest& quest) const {
  std::shared_ptr<engine::Sprite> picture;
  switch (ParameterOf(quest)) {
    case ParameterType::Block:
      picture = VoxelSprite::GetVoxelSprite(quest.Target());
      break;
    case ParameterType::Resource:
      picture = CraftingCatalogue::get().GetResourceImage(quest.Target());
      break;
    case ParameterType::Craftable:
      if (const Craftable* recipe = CraftingCatalogue::get().GetCraftable(quest.Target()))
        picture = recipe->GetGraphic();
      break;
    case ParameterType::Animal:
      // Animals are identified by the quest's first string, not by its numeric target.
      if (!quest.paramatersString.empty())
        picture = MobsContainer::GetMobSprite(quest.paramatersString[0]);
      break;
    default:
      break;
  }
  return picture ? picture : GetImage(quest.type);
}

std::string QuestManager::GetTargetName(const Quest& quest) {
  using Common::Managers::TranslationsManager, Common::Utils::Misc::CustomNameToKey;
  switch (ParameterOf(quest)) {
    case ParameterType::Block: {
      const auto& name = Dunmarl::Engine::GetVoxelType(quest.Target()).VName;
      // The block's own name serves as the text when there is no translation for its key.
      return TranslationsManager::GetText("block." + CustomNameToKey(name), name);
    }
    case ParameterType::Resource:
      // Resource titles come from the CraftingManager, which can be absent; the quest is then
      // described without a target.
      if (!Contains<CraftingManager>()) return "";
      if (auto* resource = Get<CraftingManager>().GetResourceDefinition(quest.Target()))
        return resource->Title();
      return "";
    case ParameterType::Craftable:
      if (auto* recipe = CraftingCatalogue::get().GetCraftable(quest.Target()))
        return recipe->Title();
      return "";
    case ParameterType::Animal:
      return quest.paramatersString.empty() ? "" : PetsList::TitleOf(quest.paramatersString[0]);
    default:
      return "";
  }
}
