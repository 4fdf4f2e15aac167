/*
 * Connects the buttons of four tutorial screens to closing or page turning, and chooses between
 * the texts for touch and for other controls. The simple screens just pop the current state with
 * Close. The paged screen sends each page change through SetPage, which redraws everything from
 * `pages` and page_. FinishPages alone records that the pages were seen, and WantsToOpen reads
 * that record.
 */
#include "guides/tutorial_states.h"

#include "engine/input/input.h"
#include "engine/store/store.h"
#include "ports/fishing.h"
#include "screens/play/controls_for.h"

namespace States {

REGISTER_COMPONENT(TutorialStateConnector)
REGISTER_COMPONENT(TutorialState)
REGISTER_COMPONENT(KeyboardTutorialStateConnector)
REGISTER_COMPONENT(KeyboardTutorialState)
REGISTER_COMPONENT(AfterTutorialPopUpStateConnector)
REGISTER_COMPONENT(AfterTutorialPopUpState)
REGISTER_COMPONENT(MultiPageTutorialStateConnector)
REGISTER_COMPONENT(MultiPageTutorialState)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
constexpr auto ShownKey = "hasShownMultiPageTutorial";

void Close() { Manager::Get<StateMachineManager>().PopState(); }

bool UsesTouch() { return ControlsFor::InUse() == ControlsFor::Hands::Touch; }

/// Shows a text. On a touch screen it is replaced by `touchText`, if that isn't empty.
void Show(TranslateText& label, const std::string& key, const std::string& text,
          const std::string& touchText) {
  const bool forTouch = UsesTouch() && !touchText.empty();
  // `key` may refer to this very field, as it does for TutorialState, so don't read it after this
  // assignment.
  label.translationKey = key + (forTouch ? ".touch" : "");
  label.defaultText = forTouch ? touchText : text;
  label.ForceRefresh();
}

/// Only the player's own press counts as having seen the pages. They may have been opened below a
/// cut-scene during which the game ended.
void FinishPages() {
  engine::Store::Set(ShownKey, 1);
  Close();
}
}  // namespace

void TutorialState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& view = *connector();
  view.playButton->clicked.Add(*this, Close);
  Show(*view.text, view.text->translationKey, view.text->defaultText, view.touchText);
}

void KeyboardTutorialState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->applyButton->clicked.Add(*this, Close);
}

void AfterTutorialPopUpState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->returnButton->clicked.Add(*this, Close);
  // Reported on opening rather than on the button press, so it counts however the popup is closed.
  Fishing::get().FinishTutorialPopup();
}

bool MultiPageTutorialState::WantsToOpen(Moment moment) {
  // Pages that were closed without FinishPages leave no 1 in the store, so they still want to open
  // at the next start of play.
  return moment == Moment::Play && engine::Store::GetInt(ShownKey) != 1;
}

void MultiPageTutorialState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& view = *connector();
  view.leftButton->clicked.Add(*this, [this] { OnPreviousPage(); });
  view.rightButton->clicked.Add(*this, [this] { OnNextPage(); });
  view.closeButton->clicked.Add(*this, FinishPages);
  SetPage(0);
}

void MultiPageTutorialState::OnNextPage() {
  // With three pages, page 1 leads to page 2, and from there 3 < 3 fails, so the pages are
  // finished.
  if (page_ + 1 < std::ssize(pages))
    SetPage(page_ + 1);
  else
    FinishPages();
}

void MultiPageTutorialState::SetPage(int page) {
  engine::Input::ViewChanged();  // or a double click would skip a page
  // Going back from the first page asks for -1, which becomes 0.
  page_ = std::clamp(page, 0, int(pages.size()) - 1);
  const TutorialPage& shown = pages.at(page_);
  auto& view = *connector();
  view.image->sprite = shown.image;
  Show(*view.text, shown.translationKey, shown.defaultText, shown.touchText);
  // Only the left button is ever hidden; the right one stays on the last page because it closes
  // the screen there.
  view.leftButton->Owner().SetActive(page_ > 0);
  // The controls are asked for again on each page, so a switch to or from touch shows with the
  // next turn.
  view.keys->SetActive(!UsesTouch());
  ShowKeys(shown);
}

void MultiPageTutorialState::ShowKeys(const TutorialPage& page) const {
  auto& view = *connector();
  // The active children are the copies made for the previous page. The templates are inactive, so
  // they survive even if they stand under the same parent.
  for (engine::Object* shown : view.keys->Children())
    if (shown->ActiveSelf()) engine::Destroy(shown);
  for (const auto& picture : page.buttons) {
    auto& button = engine::Instantiate(*view.button, view.keys);
    button.Get<engine::Image>()->sprite = picture;
    button.SetActive(true);
  }
  for (const std::string& key : page.keys) {
    auto& cap = engine::Instantiate(*view.cap, view.keys);
    cap.GetInChildren<engine::Text>(engine::Search::All)->text = key;
    cap.SetActive(true);
  }
}

}  // namespace States
