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
  bool atOnce = false;  // if true, the widget is clicked on key down instead of key up
  std::string does;     // the key's label on the "Your keys" page; if empty, the key isn't listed
  DESCRIBE(KeyboardKeyFakeInput, engine::Component, mouseButton, key, atOnce, does)

  void ChangeKeyTo(int button) { mouseButton = button; }
  void ChangeKeyTo(engine::Key other) {
    mouseButton = -1;
    key = other;
  }

  void OnFrame() override;
  void OnDisabled() override { last_ = false; }

 private:
  bool Held() const;
  bool last_ = false;
};
