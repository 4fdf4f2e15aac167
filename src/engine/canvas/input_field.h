// Text that the player writes.
#pragma once

#include "engine/canvas/control.h"
#include "engine/canvas/text.h"
#include "engine/core/event.h"

namespace engine {

struct Typed;

/// <object name="name"> <Area size="400 70"/> <Image sprite="widgets/field"/> <InputField
/// limit="20"/>
///   <object name="label"> <Area margin="20 0 20 0"/> <Text align="MiddleLeft"/> </object>
///   <object name="hint"> ... <Text text="Your name"/> </object> </object>
///
/// Works with input methods, the clipboard and the usual keys. While it is written into, no key
/// reaches the game. Enter, Escape and a press elsewhere end that.
class InputField : public Control, public Drag {
 public:
  std::string text;
  Ref<Text> label;     // shows the text
  Ref<Text> hint;      // seen while there is none
  int limit = 0;       // in characters; 0 for none
  bool lines = false;  // may hold several lines; Enter begins one
  DESCRIBE(InputField, Control, text, label, hint, limit, lines)
  REQUIRED(label)

  /// The player changed the text.
  Event<const std::string&> changed;
  /// Writing came to its end.
  Event<const std::string&> ended;
  /// It was Enter that ended it.
  Event<const std::string&> entered;
  /// It was Escape.
  Event<> escaped;

  /// Puts the caret behind the text, ready to write.
  void Begin();
  /// What is written next takes the place of it all.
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
  void Insert(std::string_view words);
  void MoveCaret(std::size_t to, bool select);
  std::size_t PositionAt(vec2 pixel) const;
  /// Where the letters are, in units from the lower left corner of the label.
  const TextLayout& Letters() const;
  /// What is marked: the selection, or what is being composed.
  void Mark(const TextLayout& letters, std::size_t from, std::size_t to);

  bool writing_ = false;
  std::size_t caret_ = 0, anchor_ = 0;  // bytes; the selection lies between them
  std::string composition_;             // what an input method has not committed yet
  double movedAt_ = 0;                  // the caret; it is seen until it blinks
  float scale_ = 1;
  Drawing marks_;
  struct Look {
    std::size_t caret, anchor, composed;
    Rect place;
    bool lit;
    bool operator==(const Look&) const = default;
  } drawn_{};
};

}  // namespace engine
