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
  static std::vector<DevButton> buttons;
  return buttons;
}

std::string OnOff(const char* what, bool on) { return std::string(what) + (on ? "ON" : "OFF"); }

constexpr const char* FastMovement = "fastMovement";
const DevButton fastMove{
    50, [] { return engine::Join("Fast Move ", engine::Store::GetFloat(FastMovement, 1), "x"); },
    [] {
      float factor = engine::Store::GetFloat(FastMovement, 1);
      float next = factor == 1 ? 3 : factor == 3 ? 10 : factor == 10 ? 16 : 1;
      engine::Store::Set(FastMovement, next);
    }};

constexpr const char* FpsCounter = "debugFpsCounter";
const DevButton fpsCounter{
    60, [] { return OnOff("FPS counter ", engine::Store::GetInt(FpsCounter) == 1); },
    [] { engine::Store::Set(FpsCounter, engine::Store::GetInt(FpsCounter) == 1 ? 0 : 1); }};
}  // namespace

DevButton::DevButton(int order, std::function<std::string()> label, std::function<void()> press,
                     std::function<bool()> offered)
    : order(order), label(std::move(label)), press(std::move(press)) {
  if (offered) this->offered = std::move(offered);
  auto& all = Buttons();
  auto after = [](int order, const DevButton& other) { return order < other.order; };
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
  control->clicked.Add(*control, [&button, text] {
    button.press();
    if (text) text->text = button.label();  // a press may have left the menu
  });
}

}  // namespace States
