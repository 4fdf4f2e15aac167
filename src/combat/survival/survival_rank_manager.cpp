/*
 * Turns progress in named categories into points, and points into a rank. Increase adds to a
 * category and stores it, and a change of its step makes CalcRank look for a higher rank. Init
 * loads the stored progress first and then ranks it silently, so the player isn't congratulated
 * again at each start. Rank points and leaderboard points are separate sums over the same
 * categories.
 */
#include "combat/survival/survival_rank_manager.h"

#include <algorithm>
#include <cmath>

#include "common/core/fill_in.h"
#include "engine/core/log.h"
#include "engine/core/utf.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "ports/quests.h"
#include "screens/popups/toast_manager.h"

namespace Common::Managers {

using engine::Store::GetFloat;

REGISTER_COMPONENT(SurvivalRankManager)

void SurvivalRankManager::Init() {
  // With no ranks the upper bound would be -1, below the lower one, which std::clamp doesn't
  // allow.
  if (retainScoreInPrefs && !ranks.empty())
    currentRankIndex_ =
        std::clamp(engine::Store::GetInt("survival.rank.current"), 0, int(ranks.size()) - 1);
  for (auto config = rankConfigs.begin(); config != rankConfigs.end(); ++config) {
    if (retainScoreInPrefs) config->progress = GetFloat(GetConfigKey(*config));
    // The search covers only the entries before this one and returns `config` itself if none
    // shares its name. A duplicate is just logged; Increase and Progress then reach the first of
    // the two.
    if (std::ranges::find(rankConfigs.begin(), config, config->name, &SurvivalRankConfig::name) !=
        config)
      engine::Log::Error("SURVIVAL RANK INIT VARAIBLES: Rank config with name: ", config->name,
                         " is doubled or some thing");
  }
  CalcRank(false);
}

bool SurvivalRankManager::Increase(std::string_view name, float value) {
  const auto config = std::ranges::find(rankConfigs, name, &SurvivalRankConfig::name);
  if (config == rankConfigs.end()) return false;
  const int before = config->CalcStep();
  config->progress += value;
  engine::Store::Set(GetConfigKey(*config), config->progress);
  // With 10 per step, going from 8 to 11 changes the step from 0 to 1 and recalculates the rank;
  // going from 11 to 14 doesn't.
  if (config->CalcStep() != before) CalcRank(true);
  if (config->isRelatedToQuest) Quests::get().IncreaseQuestOfType(config->questType, int(value));
  return true;
}

float SurvivalRankManager::Progress(std::string_view name) const {
  const auto config = std::ranges::find(rankConfigs, name, &SurvivalRankConfig::name);
  return config == rankConfigs.end() ? 0 : config->progress;
}

void SurvivalRankManager::PlayerDie() {
  // The score must be taken before the loop clears the categories that it is summed from.
  lastPoints_ = int(std::floor(*leaderboardPoints()));
  for (SurvivalRankConfig& config : rankConfigs) {
    if (!config.clearOnDead) continue;
    config.progress = 0;
    engine::Store::Set(GetConfigKey(config), 0.f);
  }
}

std::optional<float> SurvivalRankManager::leaderboardPoints() {
  float sum = 0;
  for (const SurvivalRankConfig& config : rankConfigs) sum += config.LeaderboardPoints();
  return sum * leaderboardMultiplier;
}

float SurvivalRankManager::currentPoints() const {
  float sum = 0;
  for (const SurvivalRankConfig& config : rankConfigs) sum += config.RankPoints();
  return sum;
}

std::string SurvivalRankManager::RankName(int index) const {
  if (index < 0 || index >= std::ssize(ranks)) return {};
  return TranslationsManager::GetText(engine::Join(key, ".", index), ranks[index].name);
}

float SurvivalRankManager::pointsToNextRank() const {
  const std::size_t next = currentRankIndex_ + 1;
  return next < ranks.size() ? ranks[next].pointsRequirements : -1;
}

std::string SurvivalRankManager::GetConfigKey(const SurvivalRankConfig& config) {
  return "survival.rank." + config.name;
}

void SurvivalRankManager::CalcRank(bool doToast) {
  const float points = currentPoints();
  // Searches from the top down to the current rank, so one gain can skip ranks: with thresholds 0,
  // 10 and 50, 60 points lead straight from rank 0 to 2, with one toast. An empty list gives -1
  // and returns below.
  int reached = int(ranks.size()) - 1;
  while (reached > currentRankIndex_ && points < ranks[reached].pointsRequirements) --reached;
  if (reached <= currentRankIndex_) return;
  currentRankIndex_ = reached;
  if (!doToast) return;
  Get<ToastManager>().ShowToast(Utils::FillIn(
      TranslationsManager::GetText("rank.base.toast", "Congratulations you are now {0}"),
      engine::Utf::ToUpper(rankName())));
  Get<StatsManager>().LevelUp(currentRankIndex_);
}

}  // namespace Common::Managers

int SurvivalRankConfig::CalcStep() const {
  // Clamping before the conversion keeps a huge quotient within int. A progress of 25 with 10 per
  // step gives 2, and at most maxSteps count.
  return hasSteps ? int(std::clamp(progress / stepRequirements, 0.f, float(maxSteps))) : 0;
}
