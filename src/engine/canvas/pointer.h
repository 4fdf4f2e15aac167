// Touch and mouse events of the UI. A component receives one by deriving from its interface (role):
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
  vec2 position{0};  // the pointer's position in pixels from the window's lower left corner
  /// The pointer's movement in pixels since the last frame; in a drag's first frame, since the
  /// finger came down.
  vec2 movement{0};
  vec2 start{0};     // the pixel at which the finger came down
  Ref<Object> over;  // the UI object under the pointer now, or null
  bool dragging = false;
  vec2 wheel{0};  // the mouse wheel's turn in notches; set only for OnScroll
};

struct PointerDown {
  virtual void OnPointerDown(const Pointer&) = 0;
};
/// Sent to the object on which the finger came down, wherever it is lifted. It is also sent when
/// the press turns into a drag of another object.
struct PointerUp {
  virtual void OnPointerUp(const Pointer&) = 0;
};
/// Sent when a finger goes down and up on the same object without dragging another one.
struct PointerClick {
  virtual void OnPointerClick(const Pointer&) = 0;
};
/// Sent when a finger comes down on the object or one of its children, or slides onto it.
struct PointerEnter {
  virtual void OnPointerEnter(const Pointer&) = 0;
};
/// Sent when the finger leaves the object, or is lifted.
struct PointerExit {
  virtual void OnPointerExit(const Pointer&) = 0;
};
struct BeginDrag {
  virtual void OnBeginDrag(const Pointer&) = 0;
};
/// Sent at most once a frame during a drag. Only objects with this role can be dragged.
struct Drag {
  virtual void OnDrag(const Pointer&) = 0;
};
struct EndDrag {
  virtual void OnEndDrag(const Pointer&) = 0;
};
/// Sent when a drag ends over the object.
struct Drop {
  virtual void OnDrop(const Pointer&) = 0;
};
/// Sent when the mouse wheel turns over the object.
struct Scroll {
  virtual void OnScroll(const Pointer&) = 0;
};
/// Sent by code that stands in for a click, such as a key bound to a button.
struct Submit {
  virtual void OnSubmit() = 0;
};

namespace Pointers {

/// While `presses` is true, no object gets PointerDown, PointerClick or Submit. Releases, drags and
/// the other events are still delivered.
void Ignore(bool presses);
bool Ignoring();

/// Calls a role's function on all components of the object that have the role:
///   Pointers::Send(button, &Submit::OnSubmit);
/// Returns false if nothing was called: there is no such running component, or it is a press and
/// presses are ignored.
template <class Role, class... Parameters, class... Arguments>
bool Send(Object& object, void (Role::*call)(Parameters...), const Arguments&... arguments) {
  constexpr bool IsPress = std::is_same_v<Role, PointerDown> ||
                           std::is_same_v<Role, PointerClick> || std::is_same_v<Role, Submit>;
  if (IsPress && Ignoring()) return false;
  bool sent = false;
  for (std::size_t i = 0; i < object.Components().size() && object.Active(); ++i) {
    Component* component = object.Components()[i].get();
    Role* role = component->Running() && component->Alive() ? As<Role>(component) : nullptr;
    if (role) Guarded([&] { (role->*call)(arguments...); }, component->GetType().fullName.c_str());
    sent |= role != nullptr;
  }
  return sent;
}

/// Raised with each object just before it is clicked, so that a click sound can play.
extern Event<Object&> Clicking;

/// The UI object that a touch at this pixel would hit, or null if no UI is there.
Object* At(vec2 pixel);
/// The UI object under the mouse, or null. It is null while the mouse is captured.
Object* Hovered();
/// True if the finger is over the UI. Finger 0 is the mouse, also while no button is held.
bool OverInterface(int finger = 0);

/// A pixel at which a press hits a widget. Walkthroughs and tests use it.
struct Spot {
  vec2 pixel{0};
  std::string problem;  // why the widget can't be pressed; empty if it can
};
Spot FindSpot(const Object& widget);

}  // namespace Pointers

}  // namespace engine
