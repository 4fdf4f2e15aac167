// Screens with a view: a template that is put on the canvas while the screen is open.
//
//   class TitleStateConnector : public UIConnector {     // sits at the top of the view
//    public:
//     Ref<Button> start;                                 // bound to the child "start"
//     DESCRIBE(TitleStateConnector, UIConnector, start)
//     REQUIRED(start)
//   };
//   class TitleState : public UIConnectedState<TitleStateConnector> { ... connector()->start ... };
#pragma once

#include "engine/canvas/button.h"
#include "engine/core/template.h"
#include "framework/states/state.h"

namespace States {

/// Base of the component at the root of a view. It holds the references to the view's controls.
class UIConnector : public engine::Component {
 public:
  DESCRIBE(UIConnector, engine::Component)

  /// Throws if a required reference of the view is missing.
  void AssertNotNull() const;
};

/// A screen with a view: a template that is on the canvas while the screen is open. It is the
/// non-template base of UIConnectedState.
class ViewState : public State {
 public:
  std::shared_ptr<engine::Template> uiTemplate;  // the view's template
  std::string uiTemplateResource;  // the view template's path, used if `uiTemplate` is null
  DESCRIBE(ViewState, State, uiTemplate, uiTemplateResource)

  /// Whether a policy popup may open over this screen.
  virtual bool showsPolicyPopup() const { return true; }
  /// The button that Escape presses: by default the return button. Null if the screen has no way
  /// back.
  virtual engine::Button* WayOut() const;

  void StartState(const StartParameterPtr&) override;
  void UpdateState() override {}
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;
  void Leave() override;

 protected:
  engine::Object* instantiatedView() const { return instantiatedView_; }
  /// Finds the UIConnector in a newly created view; false if the view has none of the right class.
  virtual bool Connect(engine::Object& view) = 0;
  virtual const engine::Type& ConnectorType() const = 0;

 private:
  engine::Routine ReleaseAssets();
  engine::Ref<engine::Object> instantiatedView_;
};

template <class TConnector, class Base = ViewState>
class UIConnectedState : public Base {
 public:
  DESCRIBE(UIConnectedState, Base)

  /// The connector of the open view. Null while the screen is closed.
  TConnector* connector() const { return connector_; }

 protected:
  bool Connect(engine::Object& view) override {
    connector_ = view.GetInChildren<TConnector>();
    return connector_ != nullptr;
  }
  const engine::Type& ConnectorType() const override { return engine::Type::Of<TConnector>(); }

 private:
  engine::Ref<TConnector> connector_;
};

}  // namespace States
