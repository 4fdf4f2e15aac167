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
  engine::Ref<engine::Object> bubble, typing;  // copied for each line
  engine::Ref<engine::InputField> inputField;
  engine::Ref<engine::Button> returnButton, sendButton, forgetButton;
  std::vector<engine::Ref<engine::Button>> replies;
  DESCRIBE(ChatBotStateConnector, UIConnector, background, loadingState, chatState, loadingBar,
           figure, speakerName, trust, messages, bubble, typing, inputField, returnButton,
           sendButton, forgetButton, replies)
  REQUIRED(background, loadingState, chatState, loadingBar, figure, speakerName, trust, messages,
           bubble, typing, inputField, returnButton, sendButton, forgetButton)

  /// 0..1; then the talk is seen.
  void SetLoadingPercentage(float part);
  engine::Object& AddNewMessage(const std::string& message, bool right);
  /// Three dots, as long as he thinks.
  engine::Object& AddWaitMessage();
  void ClearMessages();
  void SetReplies(const std::vector<std::string>& lines);

 private:
  engine::Object& Add(engine::Object& original);
  engine::Routine ScrollDown();
};

/// The player and somebody of the land talk. What they say last stays with him, if he is a friend.
class ChatBotState : public PellmorUIState<ChatBotStateConnector> {
 public:
  DESCRIBE(ChatBotState, PellmorUIState<ChatBotStateConnector>)

  /// Only English is understood. Where the game is in another language, nobody offers a talk.
  static bool IsOffered();

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }

  /// Needs a ChatBotStateStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;

 private:
  engine::Routine Load();
  void Begin();
  void Greet();
  /// The player said it.
  void OnSubmit(std::string line);
  void Answer(const std::string& line);
  /// It was kind, or at least harmless: he trusts the player a little more.
  void Remember(const std::string& line);
  /// He thinks a moment, since nobody reads that fast.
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
  std::string answer_;  // that he is about to give
  bool hasTalked_ = false, wantsToBeAFriend_ = false, beginsAnew_ = false;
  bool writesOn_ = false;  // from the next frame on
};

}  // namespace States
