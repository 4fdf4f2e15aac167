#pragma once

#include <string>
#include <vector>

#include "engine/core/template.h"

/// Beside a SurvivalManager: tells at each dusk and each dawn what matters now, in place of the
/// plain notice. That is a sentence in quotation marks, and what there is to add:
///
///   <SurvivalMissionPopups popupTemplate="nights/mission">
///     <missions fight="&quot;Stay inside.&quot; They knock, but can't come in." explore="..."/>
class SurvivalMissionPopups : public engine::Component {
 public:
  struct Mission {
    std::string fight, explore;  // when the monsters come, and when they are gone
    DESCRIBE(Mission, void, fight, explore)
  };
  /// Its first three children get the title and both lines. It goes by itself.
  std::shared_ptr<engine::Template> popupTemplate;
  std::string key = "army.popup";  // of the translations: army.popup.fight.0
  std::vector<Mission> missions;   // of the first night, the second ...
  DESCRIBE(SurvivalMissionPopups, engine::Component, popupTemplate, key, missions)
  REQUIRED(popupTemplate)

  void DayPhaseChanged();

 private:
  engine::Ref<engine::Object> popup_;
};
