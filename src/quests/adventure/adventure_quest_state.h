#pragma once

#include <functional>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "framework/states/pellmor_ui_state.h"
#include "quests/adventure/quest_translations_parser.h"
#include "quests/adventure/spoken_text.h"

namespace States {

struct AdventureQuestStateParameter : StartParameter {
  QuestSystems::Adventure::EQuestState mood{};  // how he meets the player
  std::string speaker;  // names a figure in content/adventure/people/, and the words of its name
  std::function<void(int answer)> onUserClicked;  // -1: the player wants to hear more
  QuestSystems::Adventure::AdventureScreenData data;
};

class AdventureQuestStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Image> background;
  engine::Ref<engine::Preview> figure;
  engine::Ref<engine::Text> speakerName;
  engine::Ref<engine::Object> speech;  // all that is seen while somebody speaks
  engine::Ref<SpokenText> mainText;
  std::vector<engine::Ref<engine::Button>> optionsButtons;
  engine::Ref<engine::Button> nextStepButton, leaveButton;
  DESCRIBE(AdventureQuestStateConnector, UIConnector, background, figure, speakerName, speech,
           mainText, optionsButtons, nextStepButton, leaveButton)
  REQUIRED(background, figure, speakerName, speech, mainText, optionsButtons, nextStepButton,
           leaveButton)

  /// The world as the player sees it, softly.
  void CreateBlurrBackground();
  void ShowSpeaker(const AdventureQuestStateParameter& talk);
  void SetOptions(const std::vector<std::string>& answers);
  /// Of all answers only this one stays.
  void KeepOption(int index);
};

/// Somebody talks to the player, who listens and answers. The player may leave at any time.
class AdventureQuestState : public PellmorUIState<AdventureQuestStateConnector> {
 public:
  /// Real seconds from the last letter until the talk goes on by itself.
  static constexpr float WAIT_TIME = 7;
  /// The player's own words are seen for so long, unless he is in a hurry.
  static constexpr float ANSWER_TIME = 0.7f;
  DESCRIBE(AdventureQuestState, PellmorUIState<AdventureQuestStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// Needs an AdventureQuestStateParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateContent(const QuestSystems::Adventure::AdventureScreenData& data);
  void FinishState() override;
  /// People move while they talk; a picture of the world covers it.
  World world() const override { return {.goesOn = true}; }
  engine::Button* WayOut() const override { return connector()->leaveButton; }

 private:
  void OnNext();
  void ChoosedAnswer(int index);
  engine::Routine GoOnLater();
  engine::Routine AnswerLater(int index);

  std::shared_ptr<AdventureQuestStateParameter> talk_;
  engine::RunningRoutine later_;  // what comes by itself after this step
  int chosen_ = -1;
};

}  // namespace States
