/*
 * Runs a talk as a series of steps, each either a spoken line or a choice of answers. StartState
 * connects the buttons and hands the first step to UpdateContent, which shows it and starts a
 * timer if it is a line. The next button, the answers and the timers report through
 * talk_->onUserClicked, so the opener of the screen decides what follows. The line timer and the
 * answer timer share the handle later_, which is stopped before a new step or choice.
 */
#include "quests/adventure/adventure_quest_state.h"

#include "common/scene/linear_blur.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "quests/adventure/adventure_words.h"
#include "screens/widgets/keyboard_key_fake_input.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(AdventureQuestStateConnector)
REGISTER_COMPONENT(AdventureQuestState)

namespace {
using QuestSystems::Adventure::EQuestState;

const char* GestureFor(EQuestState mood) {
  switch (mood) {
    case EQuestState::notDone:
      return "refuse";  // the player has brought nothing
    case EQuestState::partiallyDone:
      return "nod";
    case EQuestState::done:
      return "cheer";
    default:
      return "wave";
  }
}
}  // namespace

// The view

void AdventureQuestStateConnector::CreateBlurrBackground() {
  background->sprite = LinearBlur::View();
}

void AdventureQuestStateConnector::ShowSpeaker(const AdventureQuestStateParameter& talk) {
  speakerName->text = AdventureWords::Get("quest.giver." + talk.speaker);
  auto person = engine::Load<engine::Template>("adventure/people/" + talk.speaker);
  // Without a figure for this speaker the talk still works: the name is already set, and only the
  // body and its gesture are left out.
  if (!person) return;
  engine::Object& body = engine::Instantiate(*person);
  body.SetAngles({0, figure->turn, 0});
  figure->Show(body);
  if (auto* animator = body.GetInChildren<engine::Animator>()) {
    // Animation in scaled time would stand still here, so this has to be set for the gesture to
    // play.
    animator->unscaled = true;  // the game is paused during a talk
    animator->SetTrigger(GestureFor(talk.mood));
  }
}

void AdventureQuestStateConnector::SetOptions(const std::vector<std::string>& answers) {
  // The buttons are a fixed set that is reused for each step. With four buttons and two answers,
  // the first two get texts and the others are hidden; answers beyond the last button are not
  // shown. An empty list hides them all.
  for (std::size_t i = 0; i < optionsButtons.size(); ++i) {
    engine::Object& button = optionsButtons[i]->Owner();
    button.SetActive(i < answers.size());
    if (i < answers.size()) button.GetInChildren<engine::Text>()->text = answers[i];
  }
  // If there is only one answer, it is chosen with the use key (E), which also opened the dialogue.
  const bool isSingle = answers.size() == 1;
  // Key and letter are set again on each call, because the step before may have left the other
  // pair. This needs at least one button in the list.
  engine::Object& first = optionsButtons.front()->Owner();
  first.Get<KeyboardKeyFakeInput>()->ChangeKeyTo(isSingle ? engine::Key::E : engine::Key::Digit1);
  first.Find("key/letter")->Get<engine::Text>()->text = isSingle ? "E" : "1";
}

void AdventureQuestStateConnector::KeepOption(int index) {
  for (int i = 0; i < std::ssize(optionsButtons); ++i)
    if (i != index) optionsButtons[i]->Owner().SetActive(false);
}

// The screen

void AdventureQuestState::StartState(const StartParameterPtr& parameter) {
  // The cast also gives null for a null parameter, so both cases throw before the base class
  // starts the screen.
  talk_ = std::dynamic_pointer_cast<AdventureQuestStateParameter>(parameter);
  if (!talk_) throw std::runtime_error("The dialogue screen needs an AdventureQuestStateParameter");
  PellmorScreen::StartState(parameter);
  AdventureQuestStateConnector& view = *connector();
  view.CreateBlurrBackground();
  view.ShowSpeaker(*talk_);
  view.nextStepButton->clicked.Add(*this, [this] { OnNext(); });
  view.leaveButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  for (int i = 0; i < std::ssize(view.optionsButtons); ++i)
    view.optionsButtons[i]->clicked.Add(*this, [this, i] { ChoosedAnswer(i); });
  UpdateContent(talk_->data);
}

void AdventureQuestState::UpdateContent(const QuestSystems::Adventure::AdventureScreenData& data) {
  // Stops the timer of the step before, which would otherwise advance the new step too early.
  // Clearing chosen_ lets the same answer index count as a first press again.
  later_.Stop();
  chosen_ = -1;
  AdventureQuestStateConnector& view = *connector();
  // An empty text means that the player has to answer. The speech bubble is not touched in that
  // case, so the question stays readable above the options.
  const bool isSpoken = !data.mainText.empty();
  view.nextStepButton->Owner().SetActive(isSpoken);
  view.SetOptions(isSpoken ? std::vector<std::string>() : data.options);
  if (!isSpoken) {
    engine::Input::ViewChanged();  // the player may still press the last line, which stays visible
    return;
  }
  view.speech->SetActive(true);
  view.mainText->Say(data.mainText);
  later_ = StartRoutine(GoOnLater());
}

engine::Routine AdventureQuestState::GoOnLater() {
  while (connector()->mainText->Speaking()) co_await engine::NextFrame();
  // The wait starts only when the text has stopped, so hurrying a line still leaves the full time
  // to read it.
  co_await engine::RealSeconds(WAIT_TIME);
  OnNext();
}

// The first press during a line completes its text, the next one goes on. GoOnLater calls this
// after the speech has ended, so the timer goes straight on.
void AdventureQuestState::OnNext() {
  if (connector()->mainText->Speaking())
    connector()->mainText->Hurry();
  else
    talk_->onUserClicked(-1);
}

void AdventureQuestState::ChoosedAnswer(int index) {
  later_.Stop();
  // The exchange stores the new index and returns the old one. Pressing answer 2 first compares -1
  // with 2 and starts the short wait; pressing it again compares 2 with 2 and reports at once. The
  // timer was stopped above, so the answer isn't reported twice.
  if (std::exchange(chosen_, index) == index) return talk_->onUserClicked(index);
  connector()->KeepOption(index);
  connector()->speech->SetActive(false);
  later_ = StartRoutine(AnswerLater(index));
}

engine::Routine AdventureQuestState::AnswerLater(int index) {
  co_await engine::RealSeconds(ANSWER_TIME);
  talk_->onUserClicked(index);
}

void AdventureQuestState::FinishState() {
  // A timer that outlived the screen would still call onUserClicked.
  later_.Stop();
  PellmorScreen::FinishState();
}

}  // namespace States
