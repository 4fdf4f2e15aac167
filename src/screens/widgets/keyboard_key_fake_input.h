#pragma once

#include "engine/canvas/area.h"
#include "engine/input/keys.h"

/// Lets a key or a mouse button press the widget beside it. Mouse buttons count only while the
/// mouse is caught: otherwise it points at things.
///
///   <KeyboardKeyFakeInput key="E"/>
class KeyboardKeyFakeInput : public engine::Component {
 public:
  int mouseButton = -1;  // 0 left, 1 right, 2 middle; -1: the key
  engine::Key key = engine::Key::None;
  bool atOnce = false;      // clicks when it goes down, not when it is let go
  float repeatSeconds = 0;  // above 0: clicks at once, and so often while it is held
  std::string does;         // a few words for the page that lists all keys; without them it doesn't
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
  double nextClick_ = 0;  // game time
};
