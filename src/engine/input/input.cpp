#include "engine/input/input.h"

#include <SDL2/SDL.h>

#include <array>
#include <bitset>
#include <cctype>
#include <deque>
#include <map>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"

namespace engine {

namespace {

/// The state of all keys or mouse buttons, and their changes in this frame.
template <std::size_t Count>
struct Buttons {
  std::bitset<Count> held, pressed, released;

  void BeginFrame() {
    pressed.reset();
    released.reset();
  }
  /// Returns false if the button has changed in this frame already. Then the event must wait for
  /// the next frame.
  bool Set(std::size_t button, bool down) {
    if (button >= Count || held[button] == down) return true;
    if (pressed[button] || released[button]) return false;
    held[button] = down;
    (down ? pressed : released)[button] = true;
    return true;
  }
  void ReleaseAll() {
    released |= held;
    held.reset();
  }
};

/// An input event that waits to be processed.
struct Report {
  enum Kind { Key, Button, Mouse, Turn, Wheel, Finger, Lift, Text, Composition, Focus, Close } kind;
  int number = 0;  // the key, button or finger
  bool down = false;
  vec2 value{0};
  std::string text = {};
};

struct Press {
  double time = -1;
  vec2 position{0};
  bool captured = false;  // the mouse was captured
  bool isLate = false;    // a newer press was meant for the view before, and didn't count yet
};

struct State {
  std::deque<Report> reports;  // the events that aren't processed yet
  double time = 0;        // in seconds; a long frame counts little, because it shows nothing new
  double viewSince = -1;  // the time of the last call of ViewChanged
  bool isSurprising = false;  // the view changed without a press
  /// The last press of each key, mouse button and finger.
  std::map<std::pair<Report::Kind, int>, Press> presses;
  Buttons<256> keys;
  Buttons<8> mouse;
  vec2 mousePosition{0}, mouseMovement{0}, wheel{0};
  bool captured = false;
  std::vector<Touch> touches;
  std::bitset<256> down;  // the keys that are physically down, also while typing
  bool focused = true;
  Ref<Component> typist;
  // The keys that were down already when the typing began. Until they are released, they type
  // nothing: their text would be what the player pressed in the game.
  std::bitset<256> staleKeys;
  bool isTextStale = false;  // the text of the next event comes from one of `staleKeys`
  std::vector<Typed> typed;
  bool composing = false;
  std::string clipboard;  // replaces the system's clipboard while there is no window
  std::string keyLabels;  // replaces the letters of the system's keyboard layout, if not empty
  // SDL's id of each finger on the screen; -1 where a finger was lifted.
  std::vector<SDL_FingerID> fingers;
} state;

void BeginFrame() {
  constexpr float LongestFrame = 0.1f;
  state.time += std::min(Clock::UnscaledDelta(), LongestFrame);
  state.keys.BeginFrame();
  state.mouse.BeginFrame();
  state.mouseMovement = state.wheel = vec2(0);
  state.typed.clear();
  std::erase_if(state.touches, [](const Touch& touch) { return touch.Over(); });
  for (Touch& touch : state.touches) {
    touch.phase = Touch::Phase::Stationary;
    touch.movement = vec2(0);
  }
}

// ---- Processing events --------------------------------------------------------------------------

/// Returns false if the touch began or ended in this frame already, and the event must wait.
bool SetTouch(int finger, bool down, vec2 position) {
  auto touch = std::find_if(state.touches.begin(), state.touches.end(),
                            [=](const Touch& t) { return t.finger == finger; });
  if (touch == state.touches.end()) {
    if (down) state.touches.push_back({finger, Touch::Phase::Began, position});
    return true;
  }
  if (touch->Over()) return !down;
  if (!down) {
    if (touch->phase == Touch::Phase::Began) return false;
    touch->phase = Touch::Phase::Ended;
    return true;
  }
  touch->movement += position - touch->position;
  touch->position = position;
  if (touch->phase == Touch::Phase::Stationary && touch->movement != vec2(0))
    touch->phase = Touch::Phase::Moved;
  return true;
}

void CancelTouch(int finger) {
  for (Touch& touch : state.touches)
    if (touch.finger == finger && !touch.Over()) touch.phase = Touch::Phase::Canceled;
}

void ReleaseEverything() {
  state.keys.ReleaseAll();
  state.mouse.ReleaseAll();
  state.down.reset();
  state.staleKeys.reset();
  for (Touch& touch : state.touches) CancelTouch(touch.finger);
}

bool SetKey(int key, bool down) {
  if (key < 0 || key >= 256) return true;
  if (!down) state.staleKeys[key] = false;
  state.isTextStale = down && state.staleKeys[key];
  if (down && Input::IsTyping()) {
    if (state.isTextStale) return true;
    state.down[key] = true;
    // A repetition of the key that ends the typing isn't meant for the game.
    constexpr Key Ends[] = {Key::Enter, Key::KeypadEnter, Key::Escape};
    if (std::ranges::find(Ends, Key(key)) != std::end(Ends))
      state.presses[{Report::Key, key}] = {state.time, vec2(0), state.captured};
    auto either = [](Key left, Key right) {
      return state.down[static_cast<int>(left)] || state.down[static_cast<int>(right)];
    };
    // While an input method composes, it handles the key strokes itself.
    if (!state.composing)
      state.typed.push_back({Typed::Stroke, "", static_cast<Key>(key),
                             either(Key::LeftShift, Key::RightShift),
                             either(Key::LeftControl, Key::RightControl)});
    return true;
  }
  // Ignores the repeated events of a held key. Otherwise the key press that ended the typing would
  // also act in the game.
  if (down && state.down[key]) return true;
  if (!state.keys.Set(key, down)) return false;
  state.down[key] = down;
  return true;
}

/// Processes an event. Returns false if it must wait for the next frame.
bool Process(const Report& report) {
  switch (report.kind) {
    case Report::Key:
      return SetKey(report.number, report.down);
    case Report::Button:
      if (!state.mouse.Set(report.number, report.down)) return false;
      if (report.number != 0 || (report.down && state.captured)) return true;
      return SetTouch(0, report.down, state.mousePosition);
    case Report::Mouse:
      state.mouseMovement += report.value - state.mousePosition;
      state.mousePosition = report.value;
      if (state.mouse.held[0] && Input::FindTouch(0)) SetTouch(0, true, report.value);
      return true;
    case Report::Turn:
      state.mouseMovement += report.value;
      return true;
    case Report::Wheel:
      state.wheel += report.value;
      return true;
    case Report::Finger:
    case Report::Lift:
      return SetTouch(report.number, report.kind == Report::Finger, report.value);
    case Report::Text:
    case Report::Composition:
      state.composing = report.kind == Report::Composition && !report.text.empty();
      if (Input::IsTyping() && !state.isTextStale)
        state.typed.push_back(
            {report.kind == Report::Text ? Typed::Text : Typed::Composition, report.text});
      return true;
    case Report::Focus:
      if (std::exchange(state.focused, report.down) == report.down) return true;
      if (!report.down) ReleaseEverything();
      Loop::Pause(!report.down);
      return true;
    case Report::Close:
      Loop::Close();
      return true;
  }
  return true;
}

/// Whether a press that comes soon after the view changed was meant for what the player saw before.
bool IsForOldView(Report::Kind kind, int number, vec2 position, const Press& last) {
  constexpr double Before = 1;  // seconds; most buttons act when they are released
  constexpr float Inches = 0.25f;
  const bool repeats = last.time <= state.viewSince && last.time > state.viewSince - Before &&
                       glm::distance(position, last.position) < Inches * Window::Dpi();
  // Escape leads back from any screen, so whoever presses it twice wants to go back twice. But
  // while the mouse is captured, it opens the menu.
  const bool leadsBack = kind == Report::Key && number == static_cast<int>(Key::Escape) &&
                         !state.captured && !last.captured;
  return state.isSurprising || (repeats && !leadsBack);
}

/// Tells whether a key, mouse button or finger that is down counts as pressed in this frame. A late
/// press counts once the player has held it on until he must have seen the new view.
bool CountsAsPressed(Report::Kind kind, int number, vec2 position, bool wentDown) {
  constexpr double TimeToSee = 0.5;  // seconds
  const bool isSeen = state.time >= state.viewSince + TimeToSee;
  Press& last = state.presses[{kind, number}];
  if (!wentDown && !(last.isLate && isSeen)) return false;
  last.isLate = !isSeen && IsForOldView(kind, number, position, last);
  if (!last.isLate) last = {state.time, position, state.captured};
  return !last.isLate;
}

void IgnoreLatePresses() {
  auto judge = [](auto& buttons, Report::Kind kind, vec2 position) {
    for (std::size_t i = 0; i < buttons.held.size(); ++i)
      if (buttons.held[i])
        buttons.pressed[i] =
            CountsAsPressed(kind, static_cast<int>(i), position, buttons.pressed[i]);
  };
  judge(state.keys, Report::Key, vec2(0));
  judge(state.mouse, Report::Button, state.mousePosition);
  for (Touch& touch : state.touches) {
    if (touch.Over()) continue;
    const bool began = touch.phase == Touch::Phase::Began;
    if (touch.finger == 0 ? state.mouse.pressed[0]
                          : CountsAsPressed(Report::Finger, touch.finger, touch.position, began))
      touch.phase = Touch::Phase::Began;
    else if (began)
      touch.phase = Touch::Phase::Stationary;
  }
}

void Add(Report report) { state.reports.push_back(std::move(report)); }

// ---- The window ---------------------------------------------------------------------------------

/// Converts window coordinates to pixels. Their origin is the upper left corner, and on a
/// high-density display one unit covers several pixels.
vec2 ToPixels(float x, float y, float width, float height) {
  return {x / width * Window::Width(), (1 - y / height) * Window::Height()};
}

vec2 ToPixels(int x, int y, Uint32 windowId) {
  int width = 0, height = 0;
  if (SDL_Window* window = SDL_GetWindowFromID(windowId))
    SDL_GetWindowSize(window, &width, &height);
  if (width <= 0 || height <= 0) return state.mousePosition;
  return ToPixels(x + 0.5f, y + 0.5f, width, height);
}

/// Maps SDL's finger ids, which can be any numbers, to the lowest free numbers from 1 on.
int FingerNumber(SDL_FingerID id, bool lifted) {
  auto& fingers = state.fingers;
  constexpr SDL_FingerID none = -1;
  auto slot = std::find(fingers.begin(), fingers.end(), id);
  if (slot == fingers.end()) slot = std::find(fingers.begin(), fingers.end(), none);
  if (slot == fingers.end()) slot = fingers.insert(slot, none);
  *slot = lifted ? none : id;
  return 1 + static_cast<int>(slot - fingers.begin());
}

void ReportEvent(const SDL_Event& event) {
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
      auto key = static_cast<Key>(event.key.keysym.scancode);
      return event.type == SDL_KEYDOWN ? Devices::Press(key) : Devices::Release(key);
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      if (event.button.which == SDL_TOUCH_MOUSEID) return;
      if (event.button.button > 3) return;
      auto button = event.button.button == SDL_BUTTON_LEFT    ? MouseButton::Left
                    : event.button.button == SDL_BUTTON_RIGHT ? MouseButton::Right
                                                              : MouseButton::Middle;
      return event.type == SDL_MOUSEBUTTONDOWN ? Devices::Press(button) : Devices::Release(button);
    }
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return;
      if (state.captured) return Devices::TurnMouse({event.motion.xrel, -event.motion.yrel});
      return Devices::MoveMouse(ToPixels(event.motion.x, event.motion.y, event.motion.windowID));
    case SDL_MOUSEWHEEL: {
      float sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
      return Devices::TurnWheel(vec2(event.wheel.preciseX, event.wheel.preciseY) * sign);
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
      return Devices::Touch(FingerNumber(event.tfinger.fingerId, false),
                            ToPixels(event.tfinger.x, event.tfinger.y, 1, 1));
    case SDL_FINGERUP:
      return Devices::Lift(FingerNumber(event.tfinger.fingerId, true));
    case SDL_TEXTINPUT:
      return Devices::Type(event.text.text);
    case SDL_TEXTEDITING:
      return Devices::Compose(event.edit.text);
    case SDL_TEXTEDITING_EXT:
      Devices::Compose(event.editExt.text);
      return SDL_free(event.editExt.text);
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Devices::Focus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Devices::Focus(false);
      return;
    case SDL_QUIT:
      return Devices::Close();
  }
}

/// Applies mouse capture and text input to the window.
void UpdateWindow() {
  // Capturing the mouse may move it. That must not turn the camera.
  if (SDL_GetRelativeMouseMode() != state.captured &&
      SDL_SetRelativeMouseMode(state.captured ? SDL_TRUE : SDL_FALSE) == 0)
    SDL_FlushEvent(SDL_MOUSEMOTION);
  // While text input is on, an input method would react to the keys that move the player.
  if (SDL_IsTextInputActive() == Input::IsTyping()) return;
  if (!Input::IsTyping()) return SDL_StopTextInput();
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_StartTextInput();
}

LoopStep read(Phase::Input, [] {
  BeginFrame();
  if (state.captured) CancelTouch(0);
  if (Window::IsOpen()) UpdateWindow();
  SDL_Event event;
  while (Window::IsOpen() && SDL_PollEvent(&event)) ReportEvent(event);
  while (!state.reports.empty() && Process(state.reports.front())) state.reports.pop_front();
  IgnoreLatePresses();
});

LoopStep reset(Phase::Reset, [] { state = {}; });

}  // namespace

// ---- Devices ------------------------------------------------------------------------------------

void Devices::Press(Key key) { Add({Report::Key, static_cast<int>(key), true}); }
void Devices::Release(Key key) { Add({Report::Key, static_cast<int>(key), false}); }
void Devices::Press(MouseButton button) { Add({Report::Button, static_cast<int>(button), true}); }
void Devices::Release(MouseButton button) {
  Add({Report::Button, static_cast<int>(button), false});
}
void Devices::MoveMouse(vec2 position) { Add({Report::Mouse, 0, false, position}); }
void Devices::TurnMouse(vec2 movement) { Add({Report::Turn, 0, false, movement}); }
void Devices::TurnWheel(vec2 notches) { Add({Report::Wheel, 0, false, notches}); }
void Devices::Touch(int finger, vec2 position) {
  if (finger > 0) return Add({Report::Finger, finger, true, position});
  MoveMouse(position);
  Press(MouseButton::Left);
}
void Devices::Lift(int finger) {
  if (finger > 0) return Add({Report::Lift, finger});
  Release(MouseButton::Left);
}
void Devices::Type(const std::string& text) { Add({Report::Text, 0, false, {}, text}); }
void Devices::Compose(const std::string& text) { Add({Report::Composition, 0, false, {}, text}); }
void Devices::Focus(bool focused) { Add({Report::Focus, 0, focused}); }
void Devices::Close() { Add({Report::Close}); }
void Devices::LabelKeys(const std::string& letters) { state.keyLabels = letters; }

// ---- Input --------------------------------------------------------------------------------------

namespace Input {

bool Held(Key key) { return state.keys.held[static_cast<int>(key)]; }
bool Pressed(Key key) { return state.keys.pressed[static_cast<int>(key)]; }
bool Released(Key key) { return state.keys.released[static_cast<int>(key)]; }
bool Held(MouseButton button) { return state.mouse.held[static_cast<int>(button)]; }
bool Pressed(MouseButton button) { return state.mouse.pressed[static_cast<int>(button)]; }
bool Released(MouseButton button) { return state.mouse.released[static_cast<int>(button)]; }
vec2 MousePosition() { return state.mousePosition; }
vec2 MouseMovement() { return state.mouseMovement; }
vec2 Wheel() { return state.wheel; }

float Horizontal() {
  return static_cast<float>((Held(Key::D) || Held(Key::Right)) - (Held(Key::A) || Held(Key::Left)));
}
float Vertical() {
  return static_cast<float>((Held(Key::W) || Held(Key::Up)) - (Held(Key::S) || Held(Key::Down)));
}

std::span<const Touch> Touches() { return state.touches; }
const Touch* FindTouch(int finger) {
  for (const Touch& touch : state.touches)
    if (touch.finger == finger) return &touch;
  return nullptr;
}

void ViewChanged() {
  auto changes = [](const auto& buttons) { return (buttons.pressed | buttons.released).any(); };
  state.viewSince = state.time;
  for (auto& [button, press] : state.presses) press.isLate = false;
  state.isSurprising = !changes(state.keys) && !changes(state.mouse) && state.typed.empty() &&
                       std::ranges::none_of(state.touches, [](const Touch& touch) {
                         return touch.phase == Touch::Phase::Began || touch.Over();
                       });
}

void CaptureMouse(bool captured) { state.captured = captured; }
bool MouseCaptured() { return state.captured; }

std::string NameKeys(std::string text) {
  auto isInWord = [&](std::size_t at) {
    return at < text.size() && std::isalnum(static_cast<unsigned char>(text[at]));
  };
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] < 'A' || text[i] > 'Z' || isInWord(i - 1) || isInWord(i + 1)) continue;
    const int key = text[i] - 'A';
    const std::string name =
        state.keyLabels.empty()
            ? SDL_GetKeyName(SDL_GetKeyFromScancode(SDL_Scancode(SDL_SCANCODE_A + key)))
            : state.keyLabels.substr(key, 1);
    // Keyboards for other scripts, such as Greek, show the letters of a US keyboard, too.
    if (name.size() == 1) text[i] = name[0];
  }
  return text;
}

std::string Clipboard() {
  if (!Window::IsOpen()) return state.clipboard;
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}
void SetClipboard(const std::string& text) {
  state.clipboard = text;
  if (Window::IsOpen()) SDL_SetClipboardText(text.c_str());
}

void StartTyping(Component& field) {
  state.typist = field;
  state.composing = false;
  state.staleKeys = state.down;
  state.typed.clear();
  state.keys.ReleaseAll();
}
void StopTyping() { state.typist = nullptr; }
bool IsTyping() { return state.typist && state.typist->Running(); }
std::span<const Typed> TypedNow() { return state.typed; }

void ShowTypingAt(const Rect& caret) {
  if (!Window::IsOpen()) return;
  int height = Window::Height();
  SDL_Rect area{static_cast<int>(caret.min.x), height - static_cast<int>(caret.max.y),
                static_cast<int>(caret.Size().x), static_cast<int>(caret.Size().y)};
  SDL_SetTextInputRect(&area);
}

}  // namespace Input

}  // namespace engine
