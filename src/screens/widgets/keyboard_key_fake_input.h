#pragma once

#include "engine/canvas/area.h"
#include "engine/input/keys.h"

/// Lets a key or a mouse button press the widget on the same object. Mouse buttons count only while
/// the mouse is captured, since it is a pointer otherwise.
///
///   <KeyboardKeyFakeInput key="E"/>
class KeyboardKeyFakeInput : public engine::Component {
 public:
  int mouseButton = -1;  // 0 left, 1 right, 2 middle; -1 uses `key`
  engine::Key key = engine::Key::None;
  bool atOnce = false;      // clicks on key down instead of key up
  float repeatSeconds = 0;  // if above 0, clicks on key down and repeats at this interval
  std::string does;         // its label on the page "Your keys"; empty leaves it out
  DESCRIBE(KeyboardKeyFakeInput, engine::Component, mouseButton, key, atOnce, repeatSeconds, does)

  void ChangeKeyTo(int button) { mouseButton = button; }
  void ChangeKeyTo(engine::Key other) {
    mouseButton = -1;
    key = other;
  }

  bool held() const { return last_; }

  void OnFrame() override;
  void OnDisabled() override { last_ = false; }

 private:
  bool Held() const;
  bool last_ = false;
  double nextClick_ = 0;  // game time of the next repeated click
};
