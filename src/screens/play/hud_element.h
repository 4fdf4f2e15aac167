// What lies over the running world: buttons, read-outs, the crosshair. Each stands in a file of its
// own in content/UI/Gameplay/, and brings a class of its own if it needs one:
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

/// Something that comes and goes. The view switches its object on while it is wanted and nobody
/// hides it; nobody else switches the object.
class HudElement : public engine::Component {
 public:
  DESCRIBE(HudElement, engine::Component)

  /// Claimed by those in whose mode it has no place.
  Common::Claims hidden;
  /// Called each frame before Wanted, also while the object is switched off. An element that must
  /// keep track of something to know whether it is wanted does that here.
  virtual void Watch() {}
  /// Asked each frame.
  virtual bool Wanted() const { return true; }
  bool Shown() const { return !hidden && Wanted(); }
};

/// What somebody hides. It comes back when this ends.
using Hidden = std::vector<Common::Claim>;

/// Something that the player can do now, and does with a press.
class ActionButton : public HudElement {
 public:
  DESCRIBE(ActionButton, HudElement)

  /// It is possible in this frame. Said anew each frame by what the player aims at.
  bool available = false;
  /// Claimed by those who make it possible for longer.
  Common::Claims offered;
  /// What a press does. The last one set counts.
  std::function<void()> clicked;

  bool Wanted() const override { return available || offered; }
  virtual void OnClick() {
    if (clicked) clicked();
  }
  void OnCreated() override;
};

}  // namespace States
