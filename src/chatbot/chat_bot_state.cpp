/*
 * Runs the screen of a talk, from loading the chatbot to closing. StartState connects the view and
 * starts Load, which runs one loading step a frame and then calls Begin. From there a line goes
 * through OnSubmit and Answer, and its reply waits in `answer_` during the pause in Reply until
 * SayNow shows it. SayNow empties `answer_`, so several paths can call it and each answer still
 * appears once. The villager can vanish during the talk, so the code tests `talk_->pettable` again
 * after waits and before answers.
 */
#include "chatbot/chat_bot_state.h"

#include "chatbot/chat_bot_loader.h"
#include "chatbot/chat_bot_settings_module.h"
#include "chatbot/known_things.h"
#include "common/scene/linear_blur.h"
#include "engine/canvas/layout.h"
#include "engine/device.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "ports/quests.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"

namespace States {

using Common::Managers::Manager, Common::Managers::StateMachineManager;

REGISTER_COMPONENT(ChatBotStateConnector)
REGISTER_COMPONENT(ChatBotState)

// The view

void ChatBotStateConnector::SetLoadingPercentage(float part) {
  loadingBar->fillAmount = part;
  // One of the two parts is active at a time. OnSubmit takes an active `chatState` as the sign
  // that lines may be sent.
  loadingState->SetActive(part < 1);
  chatState->SetActive(part >= 1);
}

engine::Object& ChatBotStateConnector::Add(engine::Object& original, const std::string& name,
                                           bool right) {
  // The copy joins the parent of the original, which is where ClearMessages looks for lines to
  // remove.
  engine::Object& copy = engine::Instantiate(original, original.Parent());
  copy.SetActive(true);
  const auto side = right ? engine::TextAlign::MiddleRight : engine::TextAlign::MiddleLeft;
  copy.Get<engine::LineLayout>()->align = side;
  copy.Find("Name")->Get<engine::Text>()->text = name;
  StartRoutine(ScrollDown());
  return copy;
}

engine::Routine ChatBotStateConnector::ScrollDown() {
  // The callers of Add may still set the text and width of the new line after it returns, so the
  // scrolling waits for the end of the frame.
  co_await engine::EndOfFrame();
  messages->SetPosition({0, 0});
}

engine::Object& ChatBotStateConnector::AddNewMessage(const std::string& message,
                                                     const std::string& name, bool right) {
  // The maximal width of a line in canvas units, and a factor that makes room for letters, because
  // they are a little wider in small windows.
  constexpr float MaxWidth = 660, Slack = 1.04f;
  engine::Object& line = Add(*bubble, name, right);
  for (bool side : {false, true}) {
    // The original holds a bubble for each side. Both get the text and width, but only the one on
    // the speaker's side is shown.
    engine::Object& bubbleOnSide = *line.Find(side ? "BubbleRight" : "BubbleLeft");
    bubbleOnSide.SetActive(side == right);
    auto& text = *bubbleOnSide.GetInChildren<engine::Text>(engine::Search::All);
    text.text = message;
    const engine::TextStyle style{.size = text.fontSize, .bold = text.bold, .tags = false};
    // The limit applies to the text alone, and the padding is added to it. A text 200 units wide
    // gets 200 * 1.04 + 2 = 210 plus padding; one of 700 would need 730 and gets 660 plus padding.
    bubbleOnSide.Get<engine::LayoutElement>()->preferredWidth =
        std::min(engine::MeasureText(message, style).x * Slack + 2, MaxWidth) +
        bubbleOnSide.Get<engine::LineLayout>()->padding.low.x +
        bubbleOnSide.Get<engine::LineLayout>()->padding.high.x;
  }
  return line;
}

engine::Object& ChatBotStateConnector::AddWaitMessage(const std::string& name) {
  return Add(*typing, name, false);
}

void ChatBotStateConnector::ClearMessages() {
  // Spares the two hidden originals, without which no further line could be added.
  for (engine::Object* line : bubble->Parent()->Children())
    if (line != bubble && line != typing) engine::Destroy(line);
}

void ChatBotStateConnector::SetReplies(const std::vector<std::string>& lines) {
  // Buttons without a line are hidden, and lines beyond the last button are dropped. An empty list
  // hides all buttons, as Reply does while the villager types.
  for (std::size_t i = 0; i < replies.size(); ++i) {
    replies[i]->Owner().SetActive(i < lines.size());
    if (i < lines.size())
      replies[i]->Owner().GetInChildren<engine::Text>(engine::Search::All)->text = lines[i];
  }
}

// The screen

bool ChatBotState::IsOffered() {
  return Gameplay::ModelManager::Of<Common::Managers::ChatBotSettingsModule>().IsChatBotEnabled() &&
         engine::Device::Language() != "zh";
}

/// A creature that isn't a person talks under the name of its kind.
static std::string SpeakerName(const Pettable& speaker) {
  return speaker.person() ? speaker.person()->Name() : speaker.KindName();
}

void ChatBotState::StartState(const StartParameterPtr& parameter) {
  // The cast gives null for a parameter of another type, so the next line rejects that as well as
  // a missing villager.
  talk_ = std::dynamic_pointer_cast<ChatBotStateStartParameter>(parameter);
  if (!talk_ || !talk_->pettable) throw std::runtime_error("Nobody talks");
  PellmorScreen::StartState(parameter);
  hasTalked_ = wantsToBeAFriend_ = greetsAgain_ = false;
  ChatBotStateConnector& view = *connector();
  view.background->sprite = LinearBlur::View();
  view.speakerName->text = SpeakerName(*talk_->pettable);
  talk_->pettable->Owner().Get<Mob>()->ResetLook();
  body_.emplace(talk_->mobGraphic);
  body_->UIModeOn([&](engine::Object& holder) {
    holder.SetLocalAngles({0, view.figure->turn, 0});
    view.figure->Show(holder);
  });
  view.returnButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  view.forgetButton->clicked.Add(*this, [this] { AskToForget(); });
  view.inputField->escaped.Add(*this, [this] { Leave(); });
  view.inputField->entered.Add(*this, [this](const std::string& line) { OnSubmit(line); });
  view.sendButton->clicked.Add(*this, [this] { OnSubmit(connector()->inputField->text); });
  for (const auto& reply : view.replies)
    reply->clicked.Add(*this, [this, reply = reply.Get()] {
      // Reads the text at the click, because SetReplies gives the buttons new lines after each
      // answer.
      OnSubmit(reply->Owner().GetInChildren<engine::Text>(engine::Search::All)->text);
    });
  // Hides the chat before the first loading step, so that OnSubmit drops any line until loading is
  // done.
  view.SetLoadingPercentage(0);
  StartRoutine(Load());
}

engine::Routine ChatBotState::Load() {
  ChatBotLoader& loader = ChatBotLoader::get();
  chatbot_ = loader.CreateAndGetBot();
  // Ends when the replies are ready or the view is gone. If the loader finished in an earlier
  // talk, LoadNextStep does nothing and the first pass creates the replies.
  while (connector() && !replies_) {
    try {
      loader.LoadNextStep();
      if (loader.loadingPercentage() == 1)
        replies_.emplace(chatbot_->bot, ChatBotLoader::GetSettingContent("Replies"));
    } catch (const std::exception& error) {
      // A failure closes the screen. The loader stays at the failed step, so opening a talk again
      // retries it.
      engine::Log::Error("Nobody can talk: ", error.what());
      Manager::Get<StateMachineManager>().PopState();
      Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(
          "talk.broken", "Nobody feels like talking just now."));
      co_return;
    }
    connector()->SetLoadingPercentage(loader.loadingPercentage());
    co_await engine::NextFrame();
  }
  // The view or the villager may have gone while the routine waited for the next frame.
  if (connector() && talk_->pettable) Begin();
}

void ChatBotState::Begin() {
  connector()->SetLoadingPercentage(1);
  Manager::Get<Common::Managers::StatsManager>().ChatbotLaunched();
  const HumanMob* person = talk_->pettable->person();
  Verbolt::SettingsDictionary& character = chatbot_->bot.GlobalSettings;
  // The loader's one bot serves all talks, so each talk writes its villager's tastes over the
  // previous ones. A creature that isn't a person gets the male lists and seed 0.
  ChatBotData::Create(!person || person->currentGender() == Skin::Gender::MALE,
                      person ? person->Number() : 0, character);
  // Set after the tastes, so that no variation can replace the name.
  character.updateSetting("name", SpeakerName(*talk_->pettable));
  // Older versions of the game may have stored lines with private facts. These lines are removed.
  talk_->pettable->KeepLines([&](const std::string& line) { return chatbot_->MayKeep(line); });
  for (const RememberedChatMessage& line : talk_->pettable->chatbotHistory())
    ShowLine(line.message, line.player);
  ShowTrust();
  chatbot_->BeginTalk();
  Greet();
}

void ChatBotState::Greet() {
  if (!talk_->pettable) return;
  // Comes before the greeting, so that the greeting can already draw on these facts.
  TellKnownThings(*talk_->pettable, *chatbot_);
  answer_ = chatbot_->Say("GREETING");
  // Shows the greeting at once, without the typing pause that Reply puts before other answers.
  SayNow();
  focusesField_ = true;
}

// Sending a line and showing the answer

void ChatBotState::OnSubmit(std::string line) {
  if (!chatbot_ || !connector()->chatState->Active()) return;
  // `line` is a copy, so clearing the field doesn't empty it, even when the send button passed the
  // field's own text.
  connector()->inputField->text.clear();
  focusesField_ = true;
  // A line of nothing but blanks clears the field but isn't sent.
  if (!Verbolt::Trimmed(line).empty()) Answer(std::string(Verbolt::Trimmed(line)));
}

void ChatBotState::Answer(const std::string& line) {
  SayNow();  // shows the answer to the previous line at once
  ShowLine(line, true);
  Manager::Get<Common::Managers::StatsManager>().ChatbotMessageSend();
  // Without a villager the player's line stays on the screen, but nobody answers it.
  if (!talk_->pettable) return;
  TellKnownThings(*talk_->pettable, *chatbot_);
  const auto answer = chatbot_->getOutput(line);
  answer_ = answer.text;
  // The question and its answer are stored together or not at all. An answer to a line that wasn't
  // understood is shown but not remembered.
  if (answer.isUnderstood) {
    talk_->pettable->RememberLine({true, line});
    talk_->pettable->RememberLine({false, answer_});
  }
  chatbot_->SaveBrain();
  // A line that raised a concern still gets its answer, but earns no trust and doesn't count for
  // quests.
  if (answer.concern.empty()) Reward();
  thinks_ = StartRoutine(Reply());
}

void ChatBotState::ShowLine(const std::string& line, bool isPlayers) {
  const std::string name = isPlayers
                               ? Common::Managers::TranslationsManager::GetText("talk.you", "You")
                               : connector()->speakerName->text;
  connector()->AddNewMessage(line, name, isPlayers);
}

void ChatBotState::Reward() {
  Pettable& somebody = *talk_->pettable;
  // The exchange returns false only at the first rewarded line of a talk, so the quests hear of
  // one chat however many lines follow.
  if (!std::exchange(hasTalked_, true) && somebody.person())
    Quests::get().OnChat(somebody.person()->Number());
  // ChatTame runs for each rewarded line. Once it has returned true the wish stays set, and
  // FinishState acts on it.
  wantsToBeAFriend_ |= somebody.ChatTame();
  ShowTrust();
}

void ChatBotState::ShowTrust() {
  const Pettable& somebody = *talk_->pettable;
  connector()->trust->fillAmount = somebody.tameValue() / somebody.tameMaxValue;
}

engine::Routine ChatBotState::Reply() {
  // The villager's answer appears after `MinDelay` seconds and `PerLetter` seconds for each of its
  // letters, but after `MaxDelay` seconds at the latest.
  constexpr double MinDelay = 0.35, PerLetter = 0.004, MaxDelay = 0.9;
  dots_ = connector()->AddWaitMessage(connector()->speakerName->text);
  connector()->SetReplies({});
  engine::Input::ViewChanged();  // or a double click on a reply would end the typing
  // An answer of 50 letters waits 0.35 + 0.2 = 0.55 seconds. One of 200 would wait 1.15 seconds
  // and is held to 0.9; the limit takes effect from 138 letters on.
  co_await engine::RealSeconds(std::min(MinDelay + PerLetter * double(answer_.size()), MaxDelay));
  SayNow();
}

void ChatBotState::SayNow() {
  thinks_.Stop();
  engine::Destroy(dots_);
  // Nothing is waiting if the answer was already shown or Forget dropped it. The dots are removed
  // in that case too.
  if (answer_.empty()) return;
  const std::string said = std::exchange(answer_, {});
  ShowLine(said, false);
  connector()->SetReplies(replies_->For(said));
  // The answer appears even if the villager has gone meanwhile; only the voice needs a person.
  if (const HumanMob* person = talk_->pettable ? talk_->pettable->person() : nullptr)
    person->Speak("talk");
}

// Ending the talk

void ChatBotState::AskToForget() {
  using Popup = GenericPopupStateStartParameter;
  // The talk is wiped only by the right button. Its callback closes the question before it calls
  // Forget.
  auto question = std::make_shared<Popup>();
  question->configureMessage = Popup::Text(
      "talk.forget.question",
      "Shall everybody forget your name, what you like, and all that you have written?");
  question->configureLeftButton = Popup::Button("talk.forget.no", "No");
  question->configureRightButton = Popup::DestructiveButton("talk.forget.yes", "Forget me", [this] {
    Manager::Get<StateMachineManager>().PopState();
    Forget();
  });
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(question);
}

void ChatBotState::Forget() {
  chatbot_->ClearBrain();
  Pettable::ForgetAllLines();
  engine::Store::WriteSoon();
  // Drops an answer still waiting, which would otherwise appear in the emptied chat.
  answer_.clear();
  if (connector()) connector()->ClearMessages();
  // Leaves the new greeting to UnfreezeState, which runs when this screen continues after the
  // question.
  greetsAgain_ = true;
}

/// Gives the input field the focus, also after a line was sent. The field's callback can't do this,
/// because the field drops the focus after the callback.
void ChatBotState::UpdateState() {
  PellmorScreen::UpdateState();
  // The exchange clears the request, so the field takes the focus once for each line or greeting
  // and not in every frame.
  if (std::exchange(focusesField_, false)) connector()->inputField->Begin();
}

void ChatBotState::FreezeState() {
  // `thinks_` is the pause before the villager's answer appears. UnfreezeState shows the answer.
  thinks_.Stop();
  PellmorScreen::FreezeState();
}

void ChatBotState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  // After Forget the talk starts over with a greeting. Otherwise SayNow shows the answer whose
  // pause FreezeState cut short, or does no more than remove the dots if none waits.
  if (std::exchange(greetsAgain_, false))
    Greet();
  else
    SayNow();
}

void ChatBotState::FinishState() {
  thinks_.Stop();
  answer_.clear();
  body_.reset();
  // Taken before the base class finishes the screen, since it is needed afterwards. `talk_` is
  // null if StartState rejected its parameter.
  Pettable* somebody = talk_ ? talk_->pettable.Get() : nullptr;
  PellmorScreen::FinishState();
  // The proposal waits until the talk is over, and only a person can make one. The exchange keeps
  // the wish from carrying over into another talk.
  if (std::exchange(wantsToBeAFriend_, false) && somebody && somebody->person())
    somebody->AskForProposal();
}

}  // namespace States
