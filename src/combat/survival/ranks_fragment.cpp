// The panel of the menu for the player's ranks, in a game that has any.
#include "combat/survival/survival_rank_manager.h"
#include "common/core/fill_in.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "screens/pause/pause_state.h"

using Common::Managers::Manager, Common::Managers::SurvivalRankManager;
using Common::Managers::TranslationsManager;
using Common::Utils::FillIn;

namespace {

class RanksTab : public States::FragmentTab {
 public:
  DESCRIBE(RanksTab, FragmentTab)
  bool Offered(const States::PauseState&) const override {
    return Manager::Contains<SurvivalRankManager>() &&
           Manager::Get<SurvivalRankManager>().hasPauseUI;
  }
};
REGISTER_COMPONENT(RanksTab)

class RanksFragment : public States::FillScrollListFragment {
 public:
  engine::Ref<engine::Text> rank, next, beaten, wishes;
  engine::Ref<engine::Image> progress;
  engine::Color reachedColor;
  DESCRIBE(RanksFragment, FillScrollListFragment, rank, next, beaten, wishes, progress,
           reachedColor)
  REQUIRED(rank, next, beaten, wishes, progress)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    FillScrollListFragment::Init(std::move(parameter));
    const auto& all = Manager::Get<SurvivalRankManager>();
    const float points = all.currentPoints(), goal = all.pointsToNextRank();
    rank->text = all.rankName();
    next->text = goal < 0 ? TranslationsManager::GetText("ranks.top", "Nobody stands higher!")
                          : FillIn(TranslationsManager::GetText(
                                       "ranks.next", "{0} more {point|points} to the next rank"),
                                   int(std::ceil(goal - points)));
    progress->fillAmount = goal > 0 ? points / goal : 1;
    beaten->text = std::to_string(int(all.Progress("Kill")));
    wishes->text = std::to_string(int(all.Progress("AnyQuest")));
    int index = 0;
    Fill(all.ranks, [&](engine::Object& row, const SurvivalRankManager::Rank& one) {
      const bool reached = index <= all.currentRankIndex();
      row.Find("name")->Get<engine::Text>()->text = all.RankName(index++);
      row.Find("points")->Get<engine::Text>()->text = FillIn(
          TranslationsManager::GetText("ranks.points", "{0} points"), int(one.pointsRequirements));
      row.Find("reached")->SetActive(reached);
      if (reached) row.Get<engine::Image>()->color = reachedColor;
    });
  }
};
REGISTER_COMPONENT(RanksFragment)

}  // namespace
