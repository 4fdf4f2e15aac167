// Panels inside of screens: the tabs of the pause menu and of popups.
#pragma once

#include "engine/canvas/area.h"
#include "framework/states/state.h"

namespace States {

class PauseState;
struct PauseStateStartParameter;

struct FragmentStartParameter : StartParameter {
  engine::Ref<PauseState> pauseState;  // the screen around the panel
  std::shared_ptr<PauseStateStartParameter> pauseStartParameter;
};

/// Base of every panel. The screen around it calls Init when it is made, UpdateFragment when it
/// must refresh, and Destroy at the end.
class Fragment : public engine::Component {
 public:
  DESCRIBE(Fragment, engine::Component)

  std::shared_ptr<FragmentStartParameter> startParameter;

  /// Stores the parameter in `startParameter`, and stretches the panel to fill its parent.
  virtual void Init(std::shared_ptr<FragmentStartParameter> parameter);
  virtual void Destroy() {}
  virtual void UpdateFragment() {}
};

/// The component of a button that opens a panel. To add a panel to the menu, add a file with such a
/// button to content/UI/Pause/; the button's name is the panel's name. A panel that isn't always
/// offered needs a subclass:
///
///   class CraftingTab : public States::FragmentTab {
///    public:
///     DESCRIBE(CraftingTab, FragmentTab)
///     bool Offered(const States::PauseState&) const override { return KnowsRecipes(); }
///   };
class FragmentTab : public engine::Component {
 public:
  std::string panel;  // the path of the panel's template
  DESCRIBE(FragmentTab, engine::Component, panel)
  REQUIRED(panel)

  engine::Ref<engine::Object> instance;  // the panel's object; null until it is first opened

  /// True if the menu should show this tab. Asked when the screen opens.
  virtual bool Offered(const PauseState&) const { return true; }
};

/// A panel with a scroll list, whose elements are copies of one template.
class FillScrollListFragment : public Fragment {
 public:
  engine::Ref<engine::Area> elementTemplate;  // the inactive element that is copied for each item
  engine::Ref<engine::Area> contentHolder;
  DESCRIBE(FillScrollListFragment, Fragment, elementTemplate, contentHolder)
  REQUIRED(elementTemplate, contentHolder)

  engine::Area& InstantiateElement();
  /// Adds an element for each item; `show` fills it.
  template <class Item, class Show>
  void Fill(const std::vector<Item>& items, const Show& show) {
    for (const auto& item : items) show(InstantiateElement().Owner(), item);
  }
};

}  // namespace States
