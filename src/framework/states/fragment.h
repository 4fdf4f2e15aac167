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

  /// Keeps the parameter and lets the panel fill its parent.
  virtual void Init(std::shared_ptr<FragmentStartParameter> parameter);
  virtual void Destroy() {}
  virtual void UpdateFragment() {}
};

/// On the button that opens a panel. Whoever adds a panel to the menu adds a file with such a
/// button to content/UI/Pause/; the name of the button is the name of the panel. A panel that isn't
/// always there has a class of its own:
///
///   class CraftingTab : public States::FragmentTab {
///    public:
///     DESCRIBE(CraftingTab, FragmentTab)
///     bool Offered(const States::PauseState&) const override { return KnowsRecipes(); }
///   };
class FragmentTab : public engine::Component {
 public:
  std::string panel;  // its template
  DESCRIBE(FragmentTab, engine::Component, panel)
  REQUIRED(panel)

  engine::Ref<engine::Object> instance;  // of the panel, once it was opened

  /// Asked when the screen opens.
  virtual bool Offered(const PauseState&) const { return true; }
};

/// A panel with a list of equal elements.
class FillScrollListFragment : public Fragment {
 public:
  engine::Ref<engine::Area> elementTemplate;  // switched off in the view, and copied from there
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
