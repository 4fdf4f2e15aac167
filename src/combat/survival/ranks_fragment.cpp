// The menu's panel with the player's ranks, in editions that have ranks.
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

// Offers the tab only if a rank manager exists and asks for it. Contains must come first, since
// Get is called on the manager right after it.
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
  // Init dereferences these five without a test, which is why they are listed as REQUIRED.
  engine::Ref<engine::Text> rank, next, beaten, wishes;
  engine::Ref<engine::Image> progress;
  engine::Color reachedColor;
  DESCRIBE(RanksFragment, FillScrollListFragment, rank, next, beaten, wishes, progress,
           reachedColor)
  REQUIRED(rank, next, beaten, wishes, progress)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    FillScrollListFragment::Init(std::move(parameter));
    const auto& manager = Manager::Get<SurvivalRankManager>();
    const float points = manager.currentPoints(), goal = manager.pointsToNextRank();
    rank->text = manager.rankName();
    // A negative goal marks the highest rank. Otherwise the gap is rounded up, so that a missing
    // fraction doesn't read as 0: with 37.5 points and a goal of 50, the text says 13.
    next->text = goal < 0 ? TranslationsManager::GetText("ranks.top", "Nobody stands higher!")
                          : FillIn(TranslationsManager::GetText(
                                       "ranks.next", "{0} more {point|points} to the next rank"),
                                   int(std::ceil(goal - points)));
    // The bar measures from zero, not from the current rank's threshold: 150 points of 200 fill
    // 0.75 of it. At the highest rank the goal is -1, and the bar is full.
    progress->fillAmount = goal > 0 ? points / goal : 1;
    beaten->text = std::to_string(int(manager.Progress("Kill")));
    wishes->text = std::to_string(int(manager.Progress("AnyQuest")));
    int index = 0;
    Fill(manager.ranks, [&](engine::Object& row, const SurvivalRankManager::Rank& entry) {
      // `index` follows the order of `ranks` and is advanced by the RankName call below, so this
      // comparison must come first. With current rank 2, rows 0, 1 and 2 count as reached.
      const bool reached = index <= manager.currentRankIndex();
      row.Find("name")->Get<engine::Text>()->text = manager.RankName(index++);
      row.Find("points")->Get<engine::Text>()->text =
          FillIn(TranslationsManager::GetText("ranks.points", "{0} points"),
                 int(entry.pointsRequirements));
      row.Find("reached")->SetActive(reached);
      // Other rows keep the colour that they already have.
      if (reached) row.Get<engine::Image>()->color = reachedColor;
    });
  }
};
REGISTER_COMPONENT(RanksFragment)

}  // namespace
