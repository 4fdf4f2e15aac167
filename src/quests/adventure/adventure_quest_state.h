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
  /// The quest state, which chooses the speaker's gesture.
  QuestSystems::Adventure::EQuestState mood{};
  /// The quest's name, which selects the speaker's figure in content/adventure/people/ and the
  /// speaker's displayed name.
  std::string speaker;
  /// Called with the index of the answer that the player chose, or with -1 to go on to the
  /// dialogue's next line.
  std::function<void(int answer)> onUserClicked;
  QuestSystems::Adventure::AdventureScreenData data;
};

class AdventureQuestStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Image> background;
  engine::Ref<engine::Preview> figure;
  engine::Ref<engine::Text> speakerName;
  engine::Ref<engine::Object> speech;  // the speech bubble; hidden after an answer is chosen
  engine::Ref<SpokenText> mainText;
  std::vector<engine::Ref<engine::Button>> optionsButtons;
  engine::Ref<engine::Button> nextStepButton, leaveButton;
  DESCRIBE(AdventureQuestStateConnector, UIConnector, background, figure, speakerName, speech,
           mainText, optionsButtons, nextStepButton, leaveButton)
  REQUIRED(background, figure, speakerName, speech, mainText, optionsButtons, nextStepButton,
           leaveButton)

  /// Uses a blurred screenshot of the world as the background.
  void CreateBlurrBackground();
  void ShowSpeaker(const AdventureQuestStateParameter& talk);
  void SetOptions(const std::vector<std::string>& answers);
  /// Hides every answer button except the one with this index.
  void KeepOption(int index);
};

/// The dialogue screen. The player can leave it at any time.
class AdventureQuestState : public PellmorUIState<AdventureQuestStateConnector> {
 public:
  /// Real seconds from a line's last letter until the dialogue advances by itself.
  static constexpr float WAIT_TIME = 7;
  /// Real seconds for which a chosen answer stays on screen. A second press skips the wait.
  static constexpr float ANSWER_TIME = 0.7f;
  DESCRIBE(AdventureQuestState, PellmorUIState<AdventureQuestStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// Shows the speaker and the dialogue's first step. Throws unless `parameter` is an
  /// AdventureQuestStateParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateContent(const QuestSystems::Adventure::AdventureScreenData& data);
  void FinishState() override;
  engine::Button* WayOut() const override { return connector()->leaveButton; }

 private:
  void OnNext();
  void ChoosedAnswer(int index);
  engine::Routine GoOnLater();
  engine::Routine AnswerLater(int index);

  std::shared_ptr<AdventureQuestStateParameter> talk_;
  engine::RunningRoutine later_;  // the timer that advances the current step
  int chosen_ = -1;
};

}  // namespace States
