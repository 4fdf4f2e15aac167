#pragma once

#include <optional>

#include "chatbot/chatbot_mobile_web.h"
#include "chatbot/suggested_replies.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/scroll_view.h"
#include "framework/states/pellmor_ui_state.h"
#include "mobs/pets/pettable.h"
#include "player/looks/human_representation.h"

namespace States {

struct ChatBotStateStartParameter : StartParameter {
  engine::Ref<PlayerGraphic> mobGraphic;
  engine::Ref<Pettable> pettable;
};

class ChatBotStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Image> background;
  engine::Ref<engine::Object> loadingState, chatState;
  engine::Ref<engine::Image> loadingBar;
  engine::Ref<engine::Preview> figure;
  engine::Ref<engine::Text> speakerName;
  engine::Ref<engine::Image> trust;
  engine::Ref<engine::ScrollView> messages;
  /// The hidden originals of a speech bubble and of the typing indicator, copied for each chat
  /// line.
  engine::Ref<engine::Object> bubble, typing;
  engine::Ref<engine::InputField> inputField;
  engine::Ref<engine::Button> returnButton, sendButton, forgetButton;
  std::vector<engine::Ref<engine::Button>> replies;
  DESCRIBE(ChatBotStateConnector, UIConnector, background, loadingState, chatState, loadingBar,
           figure, speakerName, trust, messages, bubble, typing, inputField, returnButton,
           sendButton, forgetButton, replies)
  REQUIRED(background, loadingState, chatState, loadingBar, figure, speakerName, trust, messages,
           bubble, typing, inputField, returnButton, sendButton, forgetButton)

  /// Fills the loading bar to `part`, 0..1. At 1 the chat replaces the bar.
  void SetLoadingPercentage(float part);
  /// Adds a speech bubble under the speaker's name. `right` puts it on the right, for the player's
  /// lines.
  engine::Object& AddNewMessage(const std::string& message, const std::string& name, bool right);
  /// Adds a bubble with three dots. The caller destroys it when the answer comes.
  engine::Object& AddWaitMessage(const std::string& name);
  void ClearMessages();
  void SetReplies(const std::vector<std::string>& lines);

 private:
  engine::Object& Add(engine::Object& original, const std::string& name, bool right);
  engine::Routine ScrollDown();
};

/// The screen on which the player talks with a villager. A friend keeps the last lines that he
/// understood; all others are gone when the screen closes.
class ChatBotState : public PellmorUIState<ChatBotStateConnector> {
 public:
  DESCRIBE(ChatBotState, PellmorUIState<ChatBotStateConnector>)

  /// Whether the player can talk with villagers: false if the setting turns the chatbot off, or if
  /// the desktop's language is Chinese.
  static bool IsOffered();

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// Opens the talk with the villager in `parameter`, which must be a ChatBotStateStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;

 private:
  engine::Routine Load();
  void Begin();
  void Greet();
  void OnSubmit(std::string line);
  void Answer(const std::string& line);
  void ShowLine(const std::string& line, bool isPlayers);
  /// Adds to the villager's trust for a line that passed the safety check. The first such line of a
  /// talk also counts for quests.
  void Reward();
  /// Shows the typing indicator (three dots) for a moment, and then the villager's answer.
  engine::Routine Reply();
  void SayNow();
  void ShowTrust();
  void AskToForget();
  void Forget();

  std::shared_ptr<ChatBotStateStartParameter> talk_;
  std::shared_ptr<ChatbotMobileWeb> chatbot_;
  std::optional<SuggestedReplies> replies_;
  std::optional<HumanRepresentation> body_;
  engine::RunningRoutine thinks_;
  engine::Ref<engine::Object> dots_;
  std::string answer_;  // the villager's next line, until it is shown
  bool hasTalked_ = false, wantsToBeAFriend_ = false, greetsAgain_ = false;
  bool focusesField_ = false;  // true if the input field is to get the focus in the next frame
};

}  // namespace States
