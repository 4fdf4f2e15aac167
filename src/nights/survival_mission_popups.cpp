/*
 * Reacts to a change between night and day by replacing the current banner with one for the new
 * phase. It takes the night's number from the SurvivalManager, looks up the tip for it, and splits
 * the tip over the banner's rows. Without a SurvivalManager on the same object nothing happens.
 */
#include "nights/survival_mission_popups.h"

#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "framework/managers/canvas_manager.h"
#include "nights/survival_gameplay_state.h"
#include "nights/survival_manager.h"

REGISTER_COMPONENT(SurvivalMissionPopups)

using Common::Managers::TranslationsManager;

void SurvivalMissionPopups::DayPhaseChanged() {
  auto* survival = Owner().Get<Gameplay::SurvivalManager>();
  if (!survival) return;
  const bool fights = survival->nightActivated();
  // In the morning, nights() already includes the night that has just ended.
  const int day = survival->nights() - (fights ? 0 : 1);
  // Dusk and the dawn after it share one pair: with nights() at 3 in the evening and 4 in the
  // morning, `day` is 3 both times.
  const Mission mission = day < std::ssize(missions) ? missions[std::max(day, 0)] : Mission();
  const std::string tip =
      TranslationsManager::GetText(engine::Join(key, fights ? ".fight." : ".explore.", day),
                                   fights ? mission.fight : mission.explore);
  // The closing quotation mark and the space after it separate the two lines. The first keeps its
  // mark, and the second starts behind the space. In a tip without this pair of characters, both
  // lines stay empty and inactive.
  const std::size_t end = tip.find("\" ");
  const bool hasTwoLines = end != tip.npos;

  if (popup_) engine::Destroy(popup_);
  auto& canvas = Common::Managers::Manager::Get<Common::Managers::CanvasManager>().canvas();
  popup_ = engine::Instantiate(*popupTemplate, &canvas.Owner());
  popup_->SetSiblingIndex(0);
  States::StateDependentBehaviour::Add(*popup_,
                                       {&engine::Type::Of<States::SurvivalGameplayState>()});
  auto write = [&](int line, const std::string& text) {
    engine::Object& row = popup_->Child(line);
    if (auto* label = row.GetInChildren<engine::Text>()) label->text = text;
    row.SetActive(!text.empty());  // the banner is only as high as its lines
  };
  write(0, survival->PhaseTitle());
  write(1, hasTwoLines ? tip.substr(0, end + 1) : "");
  write(2, hasTwoLines ? tip.substr(end + 2) : "");
}
