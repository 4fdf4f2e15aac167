#include "framework/states/ui_connected_state.h"

#include "engine/canvas/canvas.h"
#include "framework/managers/canvas_manager.h"

namespace States {

using engine::Object;

namespace {
// Seconds of real time from the closing of a screen until the assets that are no longer used are
// released.
constexpr double AssetsReleasedAfter = 0.2;
}  // namespace

void UIConnector::AssertNotNull() const {
  for (const auto& field : GetType().fields)
    if (field.required && field.empty(*this))
      throw std::runtime_error("All params in " + GetType().fullName + " has to be filled!");
}

void ViewState::StartState(const StartParameterPtr&) {
  const std::string& name = GetType().fullName;
  if (!uiTemplate) uiTemplate = engine::Load<engine::Template>(uiTemplateResource);
  if (!uiTemplate) throw std::runtime_error("No view template provided for " + name + "!");
  // The view is created as a child of the canvas, so that its components find the canvas as soon as
  // they are created.
  auto& canvas = Common::Managers::Manager::Get<Common::Managers::CanvasManager>().canvas();
  Object& view = engine::Instantiate(*uiTemplate, &canvas.Owner());
  instantiatedView_ = view;
  if (!Connect(view))
    throw std::runtime_error("No " + ConnectorType().fullName + " connector found in " + name +
                             " UIState!");
  canvas.Show(view);
}

void ViewState::FreezeState() {
  if (instantiatedView_) instantiatedView_->SetActive(false);
}
void ViewState::UnfreezeState() {
  if (instantiatedView_) instantiatedView_->SetActive(true);
}

void ViewState::FinishState() {
  if (!uiTemplateResource.empty()) uiTemplate = nullptr;
  engine::Destroy(instantiatedView_);
  StartRoutine(ReleaseAssets());
}

engine::Button* ViewState::WayOut() const {
  if (!instantiatedView_) return nullptr;
  for (engine::Button* button : instantiatedView_->GetAllInChildren<engine::Button>())
    if (button->Owner().Name() == "returnButton") return button;
  return nullptr;
}

void ViewState::Leave() {
  if (engine::Button* button = WayOut())
    engine::Pointers::Send(button->Owner(), &engine::Submit::OnSubmit);
}

engine::Routine ViewState::ReleaseAssets() {
  co_await engine::RealSeconds(AssetsReleasedAfter);
  engine::Resources::ReleaseUnused();
}

}  // namespace States
