#pragma once

#include <string>
#include <vector>

#include "engine/core/template.h"

/// Shows a banner with a tip at each dusk and dawn, instead of the plain toast. Put it on the
/// SurvivalManager's object. A tip is a sentence in quotation marks, followed by a second line:
///
///   <SurvivalMissionPopups popupTemplate="nights/mission">
///     <missions fight="&quot;Stay inside.&quot; They knock, but can't come in." explore="..."/>
class SurvivalMissionPopups : public engine::Component {
 public:
  struct Mission {
    std::string fight, explore;  // the tips at dusk and at the following dawn
    DESCRIBE(Mission, void, fight, explore)
  };
  /// The template of the tip banner. Its first three children show the title and the tip's two
  /// lines; those without a text are inactive. The banner must destroy itself.
  std::shared_ptr<engine::Template> popupTemplate;
  std::string key = "army.popup";  // the prefix of the translation keys: army.popup.fight.0
  /// The tips, one pair for each night; later nights show only the title.
  std::vector<Mission> missions;
  DESCRIBE(SurvivalMissionPopups, engine::Component, popupTemplate, key, missions)
  REQUIRED(popupTemplate)

  void DayPhaseChanged();

 private:
  engine::Ref<engine::Object> popup_;
};
