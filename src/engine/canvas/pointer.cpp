/*
 * Turns touches and the mouse wheel into calls on the components of UI objects. Once a frame, the
 * pointer phase finds the object under the mouse, follows each touch and then sends the wheel's
 * turn. A finger is remembered from its beginning until it is lifted or canceled, along with the
 * objects that got its press or may get its click and drag. Objects are found by going through the
 * stage's nodes from the topmost down, and FindSpot uses the same search to tell where a widget
 * can be pressed.
 */
#include "engine/canvas/pointer.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/control.h"
#include "engine/canvas/stage.h"
#include "engine/core/log.h"
#include "engine/graphics/window.h"
#include "engine/input/input.h"

namespace engine {

namespace {

// The state of a finger that is down. It holds references instead of plain pointers, because a
// handler may destroy objects between two events; Send skips those that are gone.
struct Finger {
  Pointer pointer;
  Ref<Object> pressed;           // the object that got the press
  Ref<Object> clicked, dragged;  // the objects that may still get the click and the drag
  // Includes the parents of the touched object, whether or not they have a role for entering.
  std::vector<Ref<Object>> entered;
};
std::vector<Finger> fingers;
Ref<Object> hovered;
bool ignoring = false;

/// Returns the object, or else its nearest parent, that has a running component of the class
/// `Role`.
template <class Role>
Object* FindReceiver(Object* object) {
  for (; object; object = object->Parent())
    for (const auto& component : object->Components())
      if (component->Running() && component->Alive() && As<Role>(component.get())) return object;
  return nullptr;
}

template <class Role>
void Send(const Ref<Object>& object, void (Role::*call)(const Pointer&), const Pointer& pointer) {
  if (object) Pointers::Send(*object, call, pointer);
}

void EnterAndExit(Finger& finger, Object* over) {
  auto& entered = finger.entered;
  // Goes backwards, so that erasing an element doesn't shift those still to be visited.
  for (std::size_t i = entered.size(); i-- > 0;) {
    Ref<Object> object = entered[i];
    // A parent stays entered while the finger is over any of its children. Sliding between two
    // buttons of a panel exits one and enters the other, but the panel gets nothing.
    if (object && over && over->IsInside(*object)) continue;
    entered.erase(entered.begin() + static_cast<std::ptrdiff_t>(i));
    Send(object, &PointerExit::OnPointerExit, finger.pointer);
  }
  for (Ref<Object> object = over; object; object = object->Parent())
    if (std::find(entered.begin(), entered.end(), object) == entered.end()) {
      entered.push_back(object);
      Send(object, &PointerEnter::OnPointerEnter, finger.pointer);
      // The handler may have destroyed the object, and its parent can then no longer be asked for.
      if (!object) break;
    }
}

// Looks for the receiver of each role separately. On a button in a scrolling list, the button can
// get the press and the click while the list gets the drag.
void Press(Finger& finger) {
  Object* over = finger.pointer.over;
  finger.clicked = FindReceiver<PointerClick>(over);
  finger.dragged = FindReceiver<Drag>(over);
  finger.pressed = FindReceiver<PointerDown>(over);
  Send(finger.pressed, &PointerDown::OnPointerDown, finger.pointer);
  // An object that takes clicks but no presses still counts as pressed, so it gets PointerUp, and
  // Move can compare it with the dragged object.
  if (!finger.pressed) finger.pressed = finger.clicked;
}

void Move(Finger& finger) {
  // A finger that has moved less than this many inches on the screen still clicks instead of
  // dragging.
  constexpr float minInches = 0.1f;
  Pointer& pointer = finger.pointer;
  if (!finger.dragged || pointer.movement == vec2(0)) return;
  if (!pointer.dragging) {
    vec2 offset = pointer.position - pointer.start;
    // The distance is measured from the start, so slow movements add up. At 160 dots per inch, the
    // drag begins after 16 pixels.
    if (glm::length(offset) < minInches * Window::Dpi()) return;
    pointer.dragging = true;
    pointer.movement = offset;  // the first drag event includes the movement so far
    // If another object takes over, as when a list is scrolled by its button, the pressed one is
    // released and loses its click. Clearing it also keeps Lift from sending a second PointerUp.
    if (finger.pressed != finger.dragged) {
      Send(finger.pressed, &PointerUp::OnPointerUp, pointer);
      finger.pressed = finger.clicked = nullptr;
    }
    Send(finger.dragged, &BeginDrag::OnBeginDrag, pointer);
  }
  Send(finger.dragged, &Drag::OnDrag, pointer);
}

// A canceled touch still gets PointerUp, EndDrag and the exits, so that no object remains pressed
// or dragged, but it neither clicks nor drops.
void Lift(Finger& finger, bool canceled) {
  Pointer& pointer = finger.pointer;
  Send(finger.pressed, &PointerUp::OnPointerUp, pointer);
  // The finger must be over the same click receiver as at the press. Send would hold back an
  // ignored click by itself, but Clicking must not be raised for it either.
  if (!canceled && finger.clicked && !ignoring &&
      FindReceiver<PointerClick>(pointer.over) == finger.clicked) {
    Pointers::Clicking(*finger.clicked);
    Send(finger.clicked, &PointerClick::OnPointerClick, pointer);
  }
  if (pointer.dragging) {
    if (!canceled) Send(Ref<Object>(FindReceiver<Drop>(pointer.over)), &Drop::OnDrop, pointer);
    Send(finger.dragged, &EndDrag::OnEndDrag, pointer);
  }
  EnterAndExit(finger, nullptr);
}

void Follow(const Touch& touch) {
  auto known = std::find_if(fingers.begin(), fingers.end(),
                            [&](const Finger& f) { return f.pointer.finger == touch.finger; });
  if (touch.phase == Touch::Phase::Began) {
    if (known == fingers.end()) known = fingers.emplace(known);
    *known = {};
    known->pointer.finger = touch.finger;
    known->pointer.start = touch.position;
  } else if (known == fingers.end()) {
    // A touch whose beginning isn't known, such as one that was down during a reset, is ignored
    // until it begins anew.
    return;
  }
  Finger& finger = *known;
  finger.pointer.position = touch.position;
  finger.pointer.movement = touch.movement;
  finger.pointer.over = Pointers::At(touch.position);
  // The object is entered before it is pressed. A touch that begins and ends within one frame
  // passes through all the steps here.
  EnterAndExit(finger, finger.pointer.over);
  if (touch.phase == Touch::Phase::Began) Press(finger);
  Move(finger);
  if (!touch.Over()) return;
  Lift(finger, touch.phase == Touch::Phase::Canceled);
  fingers.erase(known);
}

LoopStep deliver(Phase::Pointer, [] {
  // A captured mouse hovers over nothing, so its wheel isn't sent to the UI either.
  hovered = Input::MouseCaptured() ? nullptr : Pointers::At(Input::MousePosition());
  for (const Touch& touch : Input::Touches()) Follow(touch);
  // This is tested after the touches, because their handlers may have destroyed the hovered
  // object.
  if (Input::Wheel() == vec2(0) || !hovered) return;
  Pointer mouse;
  mouse.position = Input::MousePosition();
  mouse.over = hovered;
  mouse.wheel = Input::Wheel();
  Send(Ref<Object>(FindReceiver<Scroll>(hovered)), &Scroll::OnScroll, mouse);
});

// Forgets all fingers without sending PointerUp or PointerExit.
LoopStep resetPointers(Phase::Reset, [] {
  fingers.clear();
  hovered = nullptr;
  ignoring = false;
});

}  // namespace

// Being initialised at compile time, the event can be used by the initialisers of other files,
// whatever their order.
constinit Event<Object&> Pointers::Clicking;

void Pointers::Ignore(bool presses) { ignoring = presses; }
bool Pointers::Ignoring() { return ignoring; }

Object* Pointers::At(vec2 pixel) {
  const auto& order = Stage::DrawingOrder();
  // What is drawn last is on top, so the search runs backwards. A node that fails a test lets the
  // touch through to those beneath it.
  for (std::size_t i = order.size(); i-- > 0;) {
    const Node& node = Stage::Nodes()[order[i]];
    if (!node.touchable || !node.open || !node.living || !node.clip.Contains(pixel)) continue;
    if (node.living->Running() && node.living->Contains(pixel)) return &node.living->Owner();
  }
  return nullptr;
}

Object* Pointers::Hovered() { return hovered; }

// A finger that is down is judged by its own object. Only if finger 0 isn't down does the hovered
// object decide.
bool Pointers::OverInterface(int number) {
  for (const Finger& finger : fingers)
    if (finger.pointer.finger == number) return static_cast<bool>(finger.pointer.over);
  return number == 0 && hovered;
}

Pointers::Spot Pointers::FindSpot(const Object& widget) {
  Canvas::Update();
  Area* area = widget.Get<Area>();
  if (!widget.Active() || !area) return {{}, "is not shown"};
  const Control* control = widget.Get<Control>();
  if (control && !control->Usable()) return {{}, "is disabled"};

  Object* above = nullptr;
  bool onScreen = false;
  Rect window{vec2(0), {Window::Width(), Window::Height()}};
  for (const Node& node : Stage::Nodes())
    if (node.area == area) window = window.GetOverlappingRect(node.clip);
  // Looks for a point where the widget can be touched: first its middle, and then points all over
  // it.
  for (vec2 fractions :
       {vec2(0.5f), vec2(0.25f, 0.5f), vec2(0.75f, 0.5f), vec2(0.5f, 0.25f), vec2(0.5f, 0.75f),
        vec2(0.1f, 0.1f), vec2(0.9f, 0.1f), vec2(0.1f, 0.9f), vec2(0.9f, 0.9f)}) {
    // Local positions are relative to the pivot: with a pivot of 0.5 and a width of 200, the
    // fraction 0.25 gives -50.
    vec2 point = (fractions - area->pivot) * area->Size();
    vec2 pixel = vec2(widget.ToWorld({point, 0}));
    if (!window.Contains(pixel)) continue;
    onScreen = true;
    Object* hit = At(pixel);
    // A hit on a child counts, too, since events pass on to the nearest parent with the role.
    if (hit && hit->IsInside(widget)) return {pixel, ""};
    if (hit) above = hit;
  }
  if (!onScreen) return {{}, "is out of sight"};
  return {{}, above ? Join("is behind \"", above->Name(), "\"") : "takes no touch"};
}

}  // namespace engine
