/*
 * Runs the screens shown while the player waits. The splash just watches the clock, and
 * EmptyLoadingState displays what other code reports to it. LoadLevelState works through three
 * callbacks in order: startLoading, then isLoaded, polled each frame, then onLoaded. Its
 * StartState lets the start parameter fill them in, OnGui fires the first after a delay, and
 * OnFrame handles the other two.
 */
#include "screens/loading/loading_state.h"

#include "engine/core/clock.h"
#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"
#include "screens/play/play.h"
#include "screens/title/title_state.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;
using engine::Clock::SinceStart;

REGISTER_COMPONENT(LoadingStateConnector)
REGISTER_COMPONENT(LoadingState)
REGISTER_COMPONENT(LoadLevelStateConnector)
REGISTER_COMPONENT(EmptyLoadingState)
REGISTER_COMPONENT(LoadLevelState)

namespace {
// The game's first screen stays for LoadingSeconds. The screen for loading a world is shown for
// SecondsBeforeLoading before the loading begins.
constexpr double LoadingSeconds = 3, SecondsBeforeLoading = 2.1;
}  // namespace

void LoadingState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  endTime_ = SinceStart() + LoadingSeconds;
  connector()->loadingText->text = TranslationsManager::GetText("loading.start", "Loading...");
}

void LoadingState::UpdateState() {
  PellmorScreen::UpdateState();
  if (SinceStart() > endTime_) Manager::Get<StateMachineManager>().SetState<TitleState>();
}

void LoadLevelStateConnector::OnCreated() {
  // The subtitle stays hidden until Init supplies a text.
  if (subtitle) subtitle->Owner().SetActive(false);
  UpdateLoadProgress(0);
}

void LoadLevelStateConnector::Init(const std::string& subtitleText) {
  if (subtitle) {
    subtitle->Owner().SetActive(true);
    subtitle->text = subtitleText;
  }
  UpdateLoadProgress(0);
}

void LoadLevelStateConnector::UpdateLoadProgress(float value) {
  if (progressBar) progressBar->fillAmount = value;
}

void EmptyLoadingState::StartState(const StartParameterPtr& parameter) {
  // Checked before the base class starts the screen, so a wrong parameter throws with nothing
  // opened yet.
  auto* loading = dynamic_cast<LoadingStartParameter*>(parameter.get());
  if (!loading) throw std::runtime_error("Wrong start parameter used!");
  PellmorScreen::StartState(parameter);
  connector()->Init(TranslationsManager::GetText(
      "loading.tag." + engine::Utf::ToLower(loading->reason), loading->defaultText));
}

void EmptyLoadingState::UpdateProgressState(const std::string& text, float value) {
  if (!connector()) return;
  if (connector()->subtitle) connector()->subtitle->text = text;
  connector()->UpdateLoadProgress(value);
}

void LoadLevelState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  parameter_ = parameter;
  // Cleared first, so that no callback from an earlier opening can run if the new parameter sets
  // only some of them.
  startLoading = nullptr;
  isLoaded = nullptr;
  onLoaded = nullptr;
  if (auto* setup = dynamic_cast<LoadLevelStateStartParameter*>(parameter.get()))
    setup->SetupLoadLevelState(*this);
  else
    InitDefaultBehaviour();
  waitingToLoad_ = true;
  loadIn_ = SinceStart() + SecondsBeforeLoading;
}

void LoadLevelState::InitDefaultBehaviour() {
  LoadScene("Gameplay");
  onLoaded = [this] { BeginPlay(parameter_); };
}

void LoadLevelState::LoadScene(const std::string& name) {
  // isLoaded is set only once loading starts, so OnFrame stays idle during the delay. The name is
  // captured by value because the lambda runs after this call has returned.
  startLoading = [this, name] {
    engine::Scenes::Unload(name);  // the scene is still loaded if its screen failed to open
    isLoaded = [loading = engine::Scenes::Load(name)] { return loading->done; };
  };
}

void LoadLevelState::LoadStateAfter(const engine::Type& screen) {
  // The lambda keeps a reference to the type, which must therefore outlive this screen.
  onLoaded = [&screen] { Manager::Get<StateMachineManager>().SetState(screen); };
}

void LoadLevelState::OnGui() {
  // If the screen opens at 10.0 s, loading starts at the first OnGui after 12.1 s. Clearing the
  // flag makes that happen once per opening.
  if (!waitingToLoad_ || SinceStart() <= loadIn_) return;
  waitingToLoad_ = false;
  if (startLoading) startLoading();
}

void LoadLevelState::OnFrame() {
  if (!isLoaded || !isLoaded()) return;
  // Emptied before onLoaded runs, so that later frames can't call it again.
  isLoaded = nullptr;
  if (onLoaded) onLoaded();
}

void LoadLevelDefaultStartParameter::SetupLoadLevelState(LoadLevelState& screen) const {
  screen.LoadScene(sceneToLoadName);
  screen.LoadStateAfter(*stateType);
}

void LoadLevelOnlyStateStartParameter::SetupLoadLevelState(LoadLevelState& screen) const {
  // Setting isLoaded inside startLoading keeps the screen up for the usual delay; set directly, it
  // would let the next frame move on.
  screen.startLoading = [&screen] { screen.isLoaded = [] { return true; }; };
  screen.LoadStateAfter(*stateType);
}

void LoadLevelCustomStartParameter::SetupLoadLevelState(LoadLevelState& screen) const {
  screen.startLoading = startLoading;
  // This one is polled during the delay too, so it must return false until startLoading has done
  // its part.
  screen.isLoaded = isLoaded;
  screen.onLoaded = onLoadAction;
}

}  // namespace States
