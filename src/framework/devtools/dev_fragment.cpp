/*
 * Collects developer buttons in one sorted list and makes a control for each offered one when the
 * fragment is created. A DevButton puts a copy of itself in the list from its constructor, so
 * defining a static one is enough to add it. Pressing a control runs the button's action and then
 * renews its label.
 */
#include "framework/devtools/dev_fragment.h"

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/core/log.h"
#include "engine/store/store.h"

namespace States {

REGISTER_COMPONENT(DevFragment)

using Common::Managers::Manager;

namespace {
std::vector<DevButton>& Buttons() {
  // Made on first use, so static DevButtons in other files can register whatever the order of
  // static initialisation.
  static std::vector<DevButton> buttons;
  return buttons;
}

std::string OnOff(const char* label, bool on) { return std::string(label) + (on ? "ON" : "OFF"); }

constexpr const char* FastMovement = "fastMovement";
std::string Factor() { return engine::Join(engine::Store::GetFloat(FastMovement, 1), "x"); }
const DevButton fastMove{50,
                         [] { return "Fast Move " + Factor(); },
                         [] {
                           float factor = engine::Store::GetFloat(FastMovement, 1);
                           // Cycles through 1, 3, 10, 16 and back to 1; other stored values also
                           // go to 1.
                           float next = factor == 1 ? 3 : factor == 3 ? 10 : factor == 10 ? 16 : 1;
                           engine::Store::Set(FastMovement, next);
                         },
                         {},
                         [] { return "FastMove " + Factor(); }};

constexpr const char* FpsCounter = "debugFpsCounter";
bool CountsFrames() { return engine::Store::GetInt(FpsCounter) == 1; }
const DevButton fpsCounter{60,
                           [] { return OnOff("FPS counter ", CountsFrames()); },
                           [] { engine::Store::Set(FpsCounter, CountsFrames() ? 0 : 1); },
                           {},
                           [] { return OnOff("FpsCounter ", CountsFrames()); }};
}  // namespace

// Without a labelAfterPress the first label serves again, read from this->label because the
// parameter has been moved from.
DevButton::DevButton(int order, std::function<std::string()> label, std::function<void()> press,
                     std::function<bool()> offered, std::function<std::string()> labelAfterPress)
    : order(order),
      label(std::move(label)),
      press(std::move(press)),
      labelAfterPress(labelAfterPress ? std::move(labelAfterPress) : this->label) {
  if (offered) this->offered = std::move(offered);
  auto& all = Buttons();
  auto after = [](int order, const DevButton& other) { return order < other.order; };
  // Equal orders keep the sequence of construction: adding a 50 to 50 and 60 puts it second.
  all.insert(std::upper_bound(all.begin(), all.end(), order, after), *this);
}

void DevFragment::OnCreated() {
  for (const auto& button : Buttons())
    if (button.offered()) AddButton(button);
}

void DevFragment::AddButton(const DevButton& button) {
  engine::Object& made = engine::Instantiate(*buttonGO, buttonParent);
  made.SetActive(true);
  engine::Ref<engine::Text> text = made.GetInChildren<engine::Text>();
  engine::Ref<engine::Button> control = made.GetInChildren<engine::Button>();
  text->text = button.label();
  // The handler refers to the element in Buttons(), so the list must not change while the control
  // can be pressed.
  control->clicked.Add(*control, [&button, text] {
    button.press();
    if (text) text->text = button.labelAfterPress();  // the press may have closed the menu
  });
}

}  // namespace States
