#pragma once

#include "framework/states/fragment.h"

namespace States {

/// A button of the developers' panel. A feature adds one as a global in its own .cpp:
///
///   const DevButton pets{20, [] { return "Unlock pets"; }, [] { Manager::Get<PetManager>()... }};
struct DevButton {
  int order;                           // the sort key in the panel: lower numbers come first
  std::function<std::string()> label;  // returns the button's text; called again after each press
  std::function<void()> press;
  /// Asked when the panel is built; if it returns false, the button is left out.
  std::function<bool()> offered = [] { return true; };
  /// If set, replaces `label` once the button has been pressed.
  std::function<std::string()> labelAfterPress;

  DevButton(int order, std::function<std::string()> label, std::function<void()> press,
            std::function<bool()> offered = {}, std::function<std::string()> labelAfterPress = {});
};

/// The developers' panel, with cheats and debugging tools. The pause menu shows it in developer
/// mode.
class DevFragment : public Fragment {
 public:
  engine::Ref<engine::Object> buttonGO;  // the inactive button that is copied for each DevButton
  engine::Ref<engine::Object> buttonParent;
  DESCRIBE(DevFragment, Fragment, buttonGO, buttonParent)
  REQUIRED(buttonGO, buttonParent)

  void OnCreated() override;

 private:
  void AddButton(const DevButton& button);
};

}  // namespace States
