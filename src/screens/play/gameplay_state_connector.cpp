/*
 * Builds the HUD's table of action buttons and decides on each OnGui which elements are active.
 * OnCreated has to fill the table and then the element list before any other method is used,
 * because Get indexes the table without a test. Features change the state of a button or hold a
 * claim on it, and UpdateElements turns that into active or inactive objects. The read-outs are
 * written directly by their Update methods.
 */
#include "screens/play/gameplay_state_connector.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "voxel/core/engine.h"

namespace States {

REGISTER_COMPONENT(GameplayStateConnector)

namespace {
// Passes null on, so that a missing button reaches the check in OnCreated and is reported by name.
engine::Object* ObjectOf(const engine::Component* component) {
  return component ? &component->Owner() : nullptr;
}
// The view created last; Current hands it to code that has no other way to reach the HUD.
engine::Ref<GameplayStateConnector> current;
}  // namespace

GameplayStateConnector* GameplayStateConnector::Current() { return current; }

void GameplayStateConnector::OnCreated() {
  current = *this;
  // The order must be that of GameplayActionButton, since the enumerator's value is the index. A
  // new enumerator without an entry here leaves a null at the end, and OnCreated throws.
  const std::array<engine::Object*, EnumeratorsOfGameplayActionButton.size()> objects{
      ObjectOf(jumpButton),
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
  for (const auto& [name, which] : NamedValues(GameplayActionButton())) {
    auto index = static_cast<std::size_t>(which);
    if (!objects[index])
      throw std::runtime_error("Button type " + std::string(name) +
                               " doesn't have valid Button assigned!");
    // Keeps an ActionButton that the object already has, and adds a plain one otherwise.
    buttons_[index] = objects[index]->GetOrAdd<ActionButton>();
  }
  // Must follow the loop above, so that the ActionButtons it adds are found too. Elements added to
  // the HUD after this aren't in the list.
  for (HudElement* element : Owner().GetAllInChildren<HudElement>(engine::Search::All))
    elements_.push_back(element);
  UpdateElements();
}

ActionButton& GameplayStateConnector::Get(GameplayActionButton button) const {
  return *buttons_[static_cast<std::size_t>(button)];
}

void GameplayStateConnector::SetAllButtonsAvaibility(bool value) {
  for (ActionButton* button : buttons_) button->available = value;
}

Hidden GameplayStateConnector::SetButtonVisibility(
    std::initializer_list<GameplayActionButton> buttons, bool visible) const {
  Hidden all;
  if (visible) return all;
  for (auto button : buttons) all.emplace_back(Get(button).hidden);
  return all;
}

Hidden GameplayStateConnector::HideUI(bool useAction) const {
  Hidden all;
  using enum GameplayActionButton;
  // The two buttons that may stay are recognised by their address.
  for (HudElement* element : elements_)
    if (!useAction || (element != &Get(USE_BUTTON) && element != &Get(RETURN_BUTTON)))
      all.emplace_back(element->hidden);
  return all;
}

void GameplayStateConnector::OnGui() {
  UpdateElements();
  if (Dunmarl::Engine::EditMode && engine::Input::Pressed(engine::Key::B)) LogButtons();
}

void GameplayStateConnector::LogButtons() const {
  auto word = [](bool value) { return value ? "True" : "False"; };
  for (const auto& [name, which] : NamedValues(GameplayActionButton())) {
    const ActionButton& button = Get(which);
    // The first word comes from Wanted() and not from the `available` field alone; the second one
    // tells whether anything hides the button.
    engine::Log::Info("Button ", name, " avaible: ", word(button.Wanted()),
                      " visible: ", word(!button.hidden));
  }
}

// Asks inactive elements too, so that one that was switched off can come back. Watch runs before
// Shown, so what it changes counts in the same pass.
void GameplayStateConnector::UpdateElements() {
  for (HudElement* element : elements_) {
    // The element has been destroyed since OnCreated.
    if (!element) continue;
    element->Watch();
    element->Owner().SetActive(element->Shown());
  }
}

// A `dayTime` of 0.53 is 12.72 hours, which gives 43 minutes, 763 as the stored minute and "12:43"
// as the text.
void GameplayStateConnector::UpdateTime(float dayTime) {
  float hours = dayTime * 24;
  int minutes = static_cast<int>((hours - std::floor(hours)) * 60);
  int now = static_cast<int>(hours) * 60 + minutes;
  // Called more often than the minute changes, it rewrites the text only for a new minute.
  if (!time || std::exchange(previousTime_, now) == now) return;
  char text[16];
  std::snprintf(text, sizeof text, "%02d:%02d", now / 60, now % 60);
  time->text = text;
}

void GameplayStateConnector::UpdateHealth(float current, float max) {
  if (hp) hp->SetLevel(current, max);
}
void GameplayStateConnector::UpdateArmor(float current, float max) {
  if (armor) armor->SetLevel(current, max);
}
void GameplayStateConnector::UpdateArrows(int current, int max) {
  // The text and the bump follow changes of `current`. The stored -1 makes the first count appear,
  // even if it is 0.
  if (!arrows || std::exchange(previousArrows_, current) == current) return;
  arrows->text = engine::Join(current, "/", max);
  if (auto* animator = arrows->Owner().Get<engine::Animator>()) animator->SetTrigger("Bump");
}

}  // namespace States
