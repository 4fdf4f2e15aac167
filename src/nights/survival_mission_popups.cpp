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
  const int day = survival->nights() - (fights ? 0 : 1);  // the morning belongs to its night
  const Mission known = day < std::ssize(missions) ? missions[std::max(day, 0)] : Mission();
  const std::string words =
      TranslationsManager::GetText(engine::Join(key, fights ? ".fight." : ".explore.", day),
                                   fights ? known.fight : known.explore);
  const std::size_t end = words.find("\" ");
  const bool isWhole = end != words.npos;

  if (popup_) engine::Destroy(popup_);
  auto& canvas = Common::Managers::Manager::Get<Common::Managers::CanvasManager>().canvas();
  popup_ = engine::Instantiate(*popupTemplate, &canvas.Owner());
  popup_->SetSiblingIndex(0);
  States::StateDependentBehaviour::Add(*popup_,
                                       {&engine::Type::Of<States::SurvivalGameplayState>()});
  auto write = [&](int line, const std::string& text) {
    if (auto* place = popup_->Child(line).GetInChildren<engine::Text>()) place->text = text;
  };
  write(0, survival->PhaseTitle());
  write(1, isWhole ? words.substr(0, end + 1) : "");
  write(2, isWhole ? words.substr(end + 2) : "");
}
