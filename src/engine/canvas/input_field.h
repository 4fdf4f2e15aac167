// A text field.
#pragma once

#include "engine/canvas/control.h"
#include "engine/canvas/text.h"
#include "engine/core/event.h"

namespace engine {

struct Typed;

/// A text field that the player types into:
///
/// <object name="name"> <Area size="400 70"/> <Image sprite="widgets/field"/> <InputField/>
///   <object name="label"> <Area margin="20 0 20 0"/> <Text align="MiddleLeft"/> </object>
///   <object name="hint"> ... <Text text="Your name"/> </object> </object>
///
/// Supports input methods, the clipboard and the usual editing keys. While it has the focus, no key
/// reaches the game. Enter, Escape and a press elsewhere end the editing.
class InputField : public Control, public Drag {
 public:
  std::string text;
  Ref<Text> label;     // shows the field's text
  Ref<Text> hint;      // the placeholder, shown while the text is empty
  int limit = 0;       // the most UTF-16 units that the player can enter; 0 for no limit
  bool lines = false;  // the field is multi-line: Enter begins a new line
  DESCRIBE(InputField, Control, text, label, hint, limit, lines)
  REQUIRED(label)

  /// Raised when the player changes the text.
  Event<const std::string&> changed;
  /// Raised when the editing ends, for whatever reason.
  Event<const std::string&> ended;
  /// Raised when Enter ends the editing.
  Event<const std::string&> entered;
  /// Raised when Escape ends the editing.
  Event<> escaped;

  /// Takes the focus and puts the caret behind the text.
  void Begin();
  /// Selects the whole text, so that typing replaces it.
  void SelectAll();
  void End();
  bool Writing() const { return writing_; }

  void Join(Node& node) override;
  void Paint(const Node& node, Painter& painter) override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnPointerDown(const Pointer& finger) override;
  void OnDrag(const Pointer& finger) override;

 private:
  void Read(const Typed& typed);
  void Stroke(const Typed& typed);
  /// Replaces the selection, or inserts at the caret.
  void Insert(std::string_view inserted);
  void MoveCaret(std::size_t to, bool select);
  std::size_t PositionAt(vec2 pixel) const;
  /// The layout of the text, in units from the lower left corner of the label.
  const TextLayout& Letters() const;
  /// Draws the highlight of the selection, or of what an input method is composing.
  void Mark(const TextLayout& letters, std::size_t from, std::size_t to);

  bool writing_ = false;
  std::size_t caret_ = 0, anchor_ = 0;  // byte offsets in `text`; the selection lies between them
  std::string composition_;             // what an input method has not committed yet
  double movedAt_ = 0;  // real time of the caret's last move, which restarts its blinking
  float scale_ = 1;
  Drawing marks_;
  struct Look {
    std::size_t caret, anchor, composed;
    Rect caretArea;
    bool lit;
    bool operator==(const Look&) const = default;
  } drawn_{};
};

}  // namespace engine
