// Base classes of everything on the HUD: buttons, read-outs, the crosshair. Each element has its
// own file in content/UI/Gameplay/, and its own class if it needs one:
//
//   class DepthReadOut : public States::HudElement {       // src/diving/depth_read_out.cpp
//    public:
//     DESCRIBE(DepthReadOut, HudElement)
//     bool Wanted() const override { return Dives(); }
//     void OnGui() override { Owner().Get<engine::Text>()->text = ...; }
//   };
//   REGISTER_COMPONENT(DepthReadOut)
//
//   <view> <object name="depth" parent="Gameplay" order="60"> <Text/> <DepthReadOut/> </object>
//   </view>
//
// A button derives from ActionButton and says in OnClick what a press does.
#pragma once

#include <functional>
#include <vector>

#include "common/core/claims.h"
#include "engine/core/object.h"

namespace States {

/// An element of the HUD. The view activates its object while it is wanted and not hidden; no other
/// code may activate or deactivate that object.
class HudElement : public engine::Component {
 public:
  DESCRIBE(HudElement, engine::Component)

  /// Claim this to hide the element, as driving hides the dig button.
  Common::Claims hidden;
  /// Called each frame before Wanted, also while the object is switched off. An element that must
  /// keep track of something to know whether it is wanted does that here.
  virtual void Watch() {}
  /// Whether this HUD element has something to show. It is called every frame.
  virtual bool Wanted() const { return true; }
  bool Shown() const { return !hidden && Wanted(); }
};

/// Claims that hide HUD elements. The elements come back when the claims are destroyed.
using Hidden = std::vector<Common::Claim>;

/// A HUD button that is shown only while its action is possible.
class ActionButton : public HudElement {
 public:
  DESCRIBE(ActionButton, HudElement)

  /// Whether the action is possible in this frame. The hover actions set it anew every frame.
  bool available = false;
  /// Holding a claim on this keeps the button shown, whereas `available` lasts only one frame.
  Common::Claims offered;
  /// The real time at which any action button was last pressed, by a finger, a key or the mouse.
  static double LastPressTime();
  /// Called when the button is pressed. Setting it replaces the previous callback.
  std::function<void()> clicked;

  bool Wanted() const override { return available || offered; }
  virtual void OnClick() {
    if (clicked) clicked();
  }
  void OnCreated() override;
};

}  // namespace States
