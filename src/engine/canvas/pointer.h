// What fingers do to the interface. A component takes part by also being one of these roles:
//
//   class Pad : public Component, public PointerEnter, public PointerExit {
//     void OnPointerEnter(const Pointer& finger) override { held = true; }
//
// The event goes to the object that is touched, or else to its nearest parent with that role; all
// components of that object get it. Mouse and screen are the same here: the left mouse button is
// finger 0, and nothing is entered while no finger is down.
#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"

namespace engine {

struct Pointer {
  int finger = 0;
  vec2 position{0};  // in pixels, y up
  vec2 movement{0};  // since the last frame
  vec2 start{0};     // where the finger came down
  Ref<Object> over;  // what it is on now
  bool dragging = false;
  vec2 wheel{0};  // only when scrolling
};

struct PointerDown {
  virtual void OnPointerDown(const Pointer&) = 0;
};
/// Where the finger came down, wherever it is lifted; also when the press turns into somebody
/// else's drag.
struct PointerUp {
  virtual void OnPointerUp(const Pointer&) = 0;
};
/// Down and up on the same object, without a drag of another one in between.
struct PointerClick {
  virtual void OnPointerClick(const Pointer&) = 0;
};
/// A finger that is down comes onto the object or something in it.
struct PointerEnter {
  virtual void OnPointerEnter(const Pointer&) = 0;
};
/// It leaves, or is lifted.
struct PointerExit {
  virtual void OnPointerExit(const Pointer&) = 0;
};
struct BeginDrag {
  virtual void OnBeginDrag(const Pointer&) = 0;
};
/// Once a frame at most, with the movement since the last one. Only an object with this role is
/// dragged.
struct Drag {
  virtual void OnDrag(const Pointer&) = 0;
};
struct EndDrag {
  virtual void OnEndDrag(const Pointer&) = 0;
};
/// Something that was dragged is let go over the object.
struct Drop {
  virtual void OnDrop(const Pointer&) = 0;
};
/// The mouse wheel turns over the object.
struct Scroll {
  virtual void OnScroll(const Pointer&) = 0;
};
/// Told by code that stands in for a finger, such as a key bound to a button.
struct Submit {
  virtual void OnSubmit() = 0;
};

namespace Pointers {

/// From now on no press reaches anything, until it is taken back. Fingers are still lifted.
void Ignore(bool presses);
bool Ignoring();

/// Calls a role's function on all components of the object that have the role:
///   Pointers::Tell(button, &Submit::OnSubmit);
/// False if there is none, or the object is switched off.
template <class Role, class... Parameters, class... Arguments>
bool Tell(Object& object, void (Role::*call)(Parameters...), const Arguments&... arguments) {
  constexpr bool IsPress = std::is_same_v<Role, PointerDown> ||
                           std::is_same_v<Role, PointerClick> || std::is_same_v<Role, Submit>;
  if (IsPress && Ignoring()) return false;
  bool told = false;
  for (std::size_t i = 0; i < object.Components().size() && object.Active(); ++i) {
    Component* component = object.Components()[i].get();
    Role* role = component->Running() && component->Alive() ? As<Role>(component) : nullptr;
    if (role) Guarded([&] { (role->*call)(arguments...); }, component->GetType().fullName.c_str());
    told |= role != nullptr;
  }
  return told;
}

/// Told of each object just before a finger clicks it, so that clicks can be heard.
extern Event<Object&> Clicking;

/// What a finger would touch at a pixel, as the player sees it; none where the world is free.
Object* At(vec2 pixel);
/// What the mouse is on, with or without a press. None while it is caught.
Object* Hovered();
/// The finger is on something of the interface. 0 is the mouse, also while no button is held.
bool OverInterface(int finger = 0);

/// Where a press reaches a widget, for whoever plays without hands.
struct Spot {
  vec2 pixel{0};
  std::string problem;  // why it can't be pressed; empty if it can
};
Spot FindSpot(const Object& widget);

}  // namespace Pointers

}  // namespace engine
