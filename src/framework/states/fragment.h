// Panels inside of screens: the tabs of the pause menu and of popups.
#pragma once

#include "engine/canvas/area.h"
#include "engine/canvas/button.h"
#include "engine/core/template.h"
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

  /// The first panel that is a T; none if there is none.
  template <class T>
  static T* GetFragment(const std::vector<struct FragmentComponents>& fragments);
};

/// One tab of a screen: its button, and its panel once it was opened.
struct FragmentComponents {
  engine::Ref<engine::Button> button;
  std::shared_ptr<engine::Template> uiTemplate;  // the panel, or else
  std::string templateResource;                  // where to find it
  engine::Ref<engine::Object> instance;
  DESCRIBE(FragmentComponents, void, button, uiTemplate, templateResource, instance)
};

template <class T>
T* Fragment::GetFragment(const std::vector<FragmentComponents>& fragments) {
  for (const auto& fragment : fragments)
    if (T* found = fragment.instance ? fragment.instance->template Get<T>() : nullptr) return found;
  return nullptr;
}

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
