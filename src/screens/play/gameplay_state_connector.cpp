#include "screens/play/gameplay_state_connector.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "framework/managers/manager.h"
#include "voxel/core/engine.h"

namespace States {

REGISTER_COMPONENT(GameplayStateConnector)

namespace {
engine::Object* ObjectOf(const engine::Component* component) {
  return component ? &component->Owner() : nullptr;
}
void Call(const GameplayStateConnector::OnButtonClicked& callback) {
  if (callback) callback();
}
std::string Part(float current, float max) {
  return std::to_string(int(std::ceil(current))) + "/" + std::to_string(int(std::ceil(max)));
}
void Write(engine::Text* readOut, const std::string& words) {
  if (!readOut) return;
  readOut->text = words;
  if (auto* animator = readOut->Owner().GetInParents<engine::Animator>())
    animator->SetTrigger("Bump");
}
}  // namespace

void GameplayStateConnector::OnCreated() {
  const std::array<engine::Object*, Count> objects{ObjectOf(jumpButton),
                                                   ObjectOf(fallButton),
                                                   addButton,
                                                   digButton,
                                                   rotateBlockButton,
                                                   mountButton,
                                                   useButton,
                                                   ObjectOf(thrustButton),
                                                   ObjectOf(ascendButton),
                                                   ObjectOf(descendButton),
                                                   changeMoveModeButton,
                                                   fixButton,
                                                   fillBlueprintButton,
                                                   returnButton,
                                                   ObjectOf(attackButton),
                                                   fishingButton,
                                                   cureButton,
                                                   offerpackButton};
  pauseButton->clicked.Add(*this, [this] { Call(onPauseButtonClicked); });
  blocksButton->clicked.Add(*this, [this] { Call(onBlocksButtonClicked); });
  for (const auto& [name, which] : NamedValues(GameplayActionButton())) {
    ActionButton& button = Get(which);
    button.object = objects[static_cast<int>(which)];
    if (!button.object)
      throw std::runtime_error("Button type " + std::string(name) +
                               " doesn't have valid Button assigned!");
    if (auto* pressed = button.object->Get<engine::Button>())
      pressed->clicked.Add(*this, [this, which = which] { Click(which); });
  }
  UpdateButtons();
}

void GameplayStateConnector::Click(GameplayActionButton which) {
  if (which == GameplayActionButton::CHANGE_MOVE_MODE) Call(onMoveModeChangeButtonClicked);
  if (which == GameplayActionButton::RETURN_BUTTON) Call(onReturnButtonClicked);
  if (which == GameplayActionButton::OFFERPACK_BUTTON) Call(onOfferpackButtonClicked);
  Call(Get(which).callback);
}

void GameplayStateConnector::SetButtonAvaibility(GameplayActionButton button, bool value) {
  buttonsDirty_ |= std::exchange(Get(button).available, value) != value;
}

void GameplayStateConnector::SetAllButtonsAvaibility(bool value) {
  for (ActionButton& button : buttons_) button.available = value;
  buttonsDirty_ = true;
}

void GameplayStateConnector::SetButtonVisibility(GameplayActionButton button, bool value) {
  buttonsDirty_ |= std::exchange(Get(button).visible, value) != value;
}

void GameplayStateConnector::SetButtonCallback(GameplayActionButton button,
                                               OnButtonClicked callback) {
  Get(button).callback = std::move(callback);
}

bool GameplayStateConnector::IsButtonShown(GameplayActionButton which) const {
  const ActionButton& button = buttons_[static_cast<int>(which)];
  return button.available && button.visible;
}

void GameplayStateConnector::OnGui() {
  UpdateButtons();
  if (Dunmarl::Engine::EditMode && engine::Input::Pressed(engine::Key::B)) LogButtons();
}

void GameplayStateConnector::LogButtons() const {
  auto word = [](bool value) { return value ? "True" : "False"; };
  for (const auto& [name, which] : NamedValues(GameplayActionButton())) {
    const ActionButton& button = buttons_[static_cast<int>(which)];
    engine::Log::Info("Button ", name, " avaible: ", word(button.available),
                      " visible: ", word(button.visible));
  }
}

void GameplayStateConnector::UpdateButtons() {
  if (!std::exchange(buttonsDirty_, false)) return;
  for (const ActionButton& button : buttons_)
    if (button.object) button.object->SetActive(button.available && button.visible);
}

void GameplayStateConnector::UpdateTime(float dayTime) {
  float hours = dayTime * 24;
  int minutes = static_cast<int>((hours - std::floor(hours)) * 60);
  int now = static_cast<int>(hours) * 60 + minutes;
  if (!time || std::exchange(previousTime_, now) == now) return;
  char words[16];
  std::snprintf(words, sizeof words, "%02d:%02d", now / 60, now % 60);
  time->text = words;
}

void GameplayStateConnector::UpdateHealth(float current, float max) {
  if (std::exchange(previousHp_, current) != current) Write(hp, Part(current, max));
}
void GameplayStateConnector::UpdateArmor(float current, float max) {
  if (std::exchange(previousArmor_, current) != current) Write(armor, Part(current, max));
}
void GameplayStateConnector::UpdateArrows(int current, int max) {
  if (std::exchange(previousArrows_, current) != current)
    Write(arrows, std::to_string(current) + "/" + std::to_string(max));
}

void GameplayStateConnector::ShowHeldBlock(const std::shared_ptr<engine::Sprite>& icon) {
  for (engine::Image* image : {heldBlockImage.Get(), addButtonBlockImage.Get()}) {
    image->sprite = icon;
    image->SetEnabled(icon != nullptr);
  }
}

void GameplayStateConnector::AnimateAddButton() {
  auto focus = [](engine::Ref<GameplayStateConnector> view) -> engine::Routine {
    co_await engine::RealSeconds(0.1);
    if (!view) co_return;
    for (engine::Object* button : {view->addButton.Get(), &view->blocksButton->Owner()})
      if (auto* animator = button->Get<engine::Animator>()) animator->SetTrigger("ButtonFocus");
  };
  // The view may be hidden still, and its own routines would end.
  using Common::Managers::Manager, Common::Managers::StateMachineManager;
  Manager::Get<StateMachineManager>().StartRoutine(focus(*this));
}

}  // namespace States
