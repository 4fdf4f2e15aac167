/*
 * Edits UTF-8 text with a caret and an anchor, and draws the caret and highlight over the label.
 * One field at a time takes the typing, and `current` refers to it. `OnFrame` brings the offsets
 * into range and hands what was typed to `Read`, which passes keys to `Stroke`; typing, pasting
 * and deleting all end in `Insert`. `Join` copies the text and any composition to the label and
 * stores the scale that `Letters` needs, and `Paint` scrolls the label and draws the marks in the
 * same layout.
 */
#include "engine/canvas/input_field.h"

#include "engine/canvas/stage.h"
#include "engine/core/clock.h"
#include "engine/core/utf.h"
#include "engine/input/input.h"

namespace engine {

REGISTER_COMPONENT(InputField)

namespace {
constexpr double BlinkSeconds = 0.5;
constexpr Color MarkColor{0.45f, 0.75f, 1, 0.5f};

Ref<InputField> current;
}  // namespace

void InputField::Begin() {
  if (writing_) return;
  // The previous field ends before this one starts typing, so its `StopTyping` can't cut off the
  // new session.
  if (current) current->End();
  current = this;
  writing_ = true;
  Input::StartTyping(*this);
  MoveCaret(text.size(), false);
}

void InputField::SelectAll() {
  anchor_ = 0;
  MoveCaret(text.size(), true);
}

void InputField::End() {
  // Clearing the flag first makes a second call do nothing, even one from a handler of `ended`.
  // Typing stops before the event, so a handler may begin this field again.
  if (!std::exchange(writing_, false)) return;
  composition_.clear();
  if (current == this) Input::StopTyping();
  ended(text);
}

void InputField::OnDisabled() {
  Control::OnDisabled();
  if (Alive()) End();
}

// ---- Typing -------------------------------------------------------------------------------------

void InputField::OnFrame() {
  if (!writing_) return;
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase != Touch::Phase::Began) continue;
    Object* hit = Pointers::At(touch.position);
    if (!hit || !hit->IsInside(Owner())) return End();
  }
  // Other code may have replaced the text. This moves the caret into the text, and out of the
  // middle of a UTF-8 character.
  for (std::size_t* offset : {&caret_, &anchor_}) {
    *offset = std::min(*offset, text.size());
    while (*offset < text.size() && (text[*offset] & 0xC0) == 0x80) ++*offset;
  }
  // An earlier item, or a handler it triggers, may end the editing, so the flag is tested before
  // each one.
  for (const Typed& typed : Input::TypedNow())
    if (writing_) Read(typed);
}

void InputField::Read(const Typed& typed) {
  if (typed.kind == Typed::Stroke) return Stroke(typed);
  // An empty composition leaves the selection alone. Any other one removes it first, which brings
  // caret and anchor together at the place where `Join` inserts the composition.
  if (typed.kind == Typed::Text || !typed.text.empty()) Insert("");  // replaces the selection
  composition_ = typed.kind == Typed::Composition ? typed.text : "";
  if (typed.kind == Typed::Text) Insert(typed.text);
  movedAt_ = Clock::UnscaledTime();
}

void InputField::Insert(std::string_view inserted) {
  std::size_t from = std::min(caret_, anchor_), to = std::max(caret_, anchor_);
  std::string written = text.substr(0, from), rest = text.substr(to);
  // Counts what stays, so replaced text frees its room: with a limit of 5 and "ell" selected in
  // "hello", 2 units stay and 3 more fit. The first character that doesn't fit ends the loop, and
  // the rest is dropped.
  std::size_t length = Utf::Length16(written) + Utf::Length16(rest);
  for (std::size_t at = 0; at < inserted.size();) {
    std::size_t begin = at;
    char32_t character = Utf::Next(inserted, at);
    if (character == '\n' && !lines) character = ' ';
    if (character == '\t') character = ' ';
    // Drops control characters, so a pasted "\r\n" leaves just the line feed, or a space in a
    // single-line field.
    if ((character < ' ' && character != '\n') || character == 127) continue;
    length += Utf::Length16(inserted.substr(begin, at - begin));
    if (limit > 0 && length > static_cast<std::size_t>(limit)) break;
    Utf::Append(written, character);
  }
  std::size_t end = written.size();
  written += rest;
  bool unchanged = written == text;
  text = std::move(written);
  // Text and caret are both up to date before `changed` runs its handlers.
  MoveCaret(end, false);
  if (!unchanged) changed(text);
}

void InputField::MoveCaret(std::size_t to, bool select) {
  caret_ = to;
  if (!select) anchor_ = to;
  movedAt_ = Clock::UnscaledTime();
}

void InputField::Stroke(const Typed& typed) {
  std::size_t from = std::min(caret_, anchor_), to = std::max(caret_, anchor_), after = caret_;
  if (after < text.size()) Utf::Next(text, after);
  // `before` and `after` are whole characters away from the caret, so no key can split a UTF-8
  // sequence.
  const std::size_t before = Utf::Previous(text, caret_);
  const bool selects = typed.shift, selected = from != to;
  auto copy = [&] {
    if (selected) Input::SetClipboard(text.substr(from, to - from));
  };
  // Without a selection, the anchor moves to the neighbouring character, and `Insert` deletes what
  // lies between. At the end of the text, `after` equals the caret and Delete changes nothing.
  auto remove = [&](std::size_t other) {
    if (!selected) anchor_ = other;
    Insert("");
  };
  // Aims at the middle of the neighbouring line: y points up, so 1.5 heights above the caret's
  // foot for the line above, and 0.5 below it for the next.
  auto upOrDown = [&](float lines) {
    auto caret = Letters().CaretAt(caret_);
    MoveCaret(Letters().PositionAt(caret.foot + vec2(0, caret.height * (0.5f + lines))), selects);
  };
  if (typed.control) {
    if (typed.key == Key::A) SelectAll();
    if (typed.key == Key::C || typed.key == Key::X) copy();
    if (typed.key == Key::X && selected) Insert("");
    if (typed.key == Key::V) Insert(Input::Clipboard());
    return;
  }
  switch (typed.key) {
    case Key::Left:
      // Without Shift, an arrow key collapses a selection to its near end instead of moving by a
      // character.
      return MoveCaret(selected && !selects ? from : before, selects);
    case Key::Right:
      return MoveCaret(selected && !selects ? to : after, selects);
    case Key::Up:
      return lines ? upOrDown(1) : MoveCaret(0, selects);
    case Key::Down:
      return lines ? upOrDown(-1) : MoveCaret(text.size(), selects);
    case Key::Home:
      // The search starts before the caret, so a line break right behind it isn't taken for the
      // start of the line. In "ab\ncd" offset 5 goes to 3. Without a match, `npos` + 1 wraps to 0;
      // the test for 0 keeps `caret_ - 1` from wrapping.
      return MoveCaret(lines && caret_ > 0 ? text.rfind('\n', caret_ - 1) + 1 : 0, selects);
    case Key::End:
      return MoveCaret(std::min(text.find('\n', caret_), text.size()), selects);
    case Key::Backspace:
      return remove(before);
    case Key::Delete:
      return remove(after);
    case Key::Enter:
    case Key::KeypadEnter:
      if (lines) return Insert("\n");
      // `ended` is raised before `entered`, and likewise before `escaped`.
      End();
      return entered(text);
    case Key::Escape:
      End();
      return escaped();
    default:
      return;
  }
}

// ---- Touch --------------------------------------------------------------------------------------

void InputField::OnPointerDown(const Pointer& finger) {
  Control::OnPointerDown(finger);
  if (!Usable()) return;
  Begin();
  // Comes after `Begin`, which puts the caret at the end of the text.
  MoveCaret(PositionAt(finger.position), false);
}

void InputField::OnDrag(const Pointer& finger) {
  if (writing_) MoveCaret(PositionAt(finger.position), true);
}

std::size_t InputField::PositionAt(vec2 pixel) const {
  const Area& area = label->GetArea();
  // Reverses the offset that `Paint` applies: adding the pivot's share of the size moves the
  // origin to the lower left corner, and subtracting the shift undoes the scrolling. The label may
  // also hold a composition, so the result is capped at the length of `text`.
  return std::min(
      Letters().PositionAt(area.FromScreen(pixel) + area.pivot * area.Size() - label->shift),
      text.size());
}

// ---- Drawing ------------------------------------------------------------------------------------

const TextLayout& InputField::Letters() const {
  return label->LayOut(label->GetArea().Size(), scale_);
}

void InputField::Join(Node& node) {
  Control::Join(node);
  node.clips = true;
  scale_ = node.scale;
  if (label) {
    label->tags = false;  // shows markup as it was typed
    label->wrap = lines;
    if (composition_.empty()) {
      if (label->text != text) label->text = text;
    } else {
      label->text = text.substr(0, caret_) + composition_ + text.substr(caret_);
    }
  }
  if (hint) hint->shade.a = text.empty() && composition_.empty() ? 1 : 0;
}

// `from` and `to` are offsets in the label's text, which includes the composition. The run widens
// character by character; a new baseline finishes it and starts another at x 0, and the last run
// is drawn after the loop.
void InputField::Mark(const TextLayout& letters, std::size_t from, std::size_t to) {
  auto caret = letters.CaretAt(from);
  Rect run{caret.foot, caret.foot + vec2(0, caret.height)};
  const std::string& shown = label->text;
  while (from < to) {
    Utf::Next(shown, from);
    caret = letters.CaretAt(from);
    if (caret.foot.y != run.min.y) {  // the selection continues on the next line
      marks_.Rectangle(run, MarkColor);
      run = {vec2(0, caret.foot.y), caret.foot + vec2(0, caret.height)};
    }
    run.max.x = caret.foot.x;
  }
  marks_.Rectangle(run, MarkColor);
}

void InputField::Paint(const Node& node, Painter& painter) {
  if (!label) return;
  if (!writing_) {
    label->shift = vec2(0);
    return;
  }
  const Area& area = label->GetArea();
  const TextLayout& letters = Letters();
  // The composition sits at the caret, so the visible caret comes after it.
  const std::size_t shownCaret = caret_ + composition_.size();
  auto caret = letters.CaretAt(shownCaret);
  Rect caretArea{caret.foot, caret.foot + vec2(2, caret.height)};

  // Scrolls the text so that the caret is visible.
  vec2 room = area.Size();
  for (int axis : {0, 1}) {
    float& shift = label->shift[axis];
    // Moves the text no further than needed. With a room of 100 and the caret at 150 to 152, a
    // shift of 0 becomes -52; if the caret returns to 60, -52 still shows it and stays. The inner
    // `max` keeps the bounds in order when the caret is larger than the room.
    if (letters.Size()[axis] <= room[axis])
      shift = 0;
    else
      shift = std::clamp(shift, -caretArea.min[axis],
                         std::max(room[axis] - caretArea.max[axis], -caretArea.min[axis]));
  }

  // Lit for the first half of each second since the last move: on after 1.2 seconds, off after
  // 0.7.
  bool lit = std::fmod(Clock::UnscaledTime() - movedAt_, 2 * BlinkSeconds) < BlinkSeconds;
  Look look{caret_, anchor_, composition_.size(), caretArea, lit};
  if (look != drawn_) {
    drawn_ = look;
    marks_.Clear(node.scale);
    if (!composition_.empty())
      Mark(letters, caret_, shownCaret);
    else if (caret_ != anchor_)
      Mark(letters, std::min(caret_, anchor_), std::max(caret_, anchor_));
    if (lit) marks_.Rectangle(caretArea, {label->color.r, label->color.g, label->color.b, 1});
  }
  vec2 corner = label->shift - area.pivot * room;
  mat4 matrix = label->Owner().Matrix();
  // Shifts the origin along the label's own axes to the corner of the scrolled text, so the marks
  // share the coordinates of the letters.
  matrix[3] += matrix[0] * corner.x + matrix[1] * corner.y;
  painter.Add(marks_, matrix, {1, 1, 1, node.alpha},
              node.clip.GetOverlappingRect(GetArea().OnScreen()));
  auto toPixel = [&](vec2 p) { return vec2(matrix * vec4(p, 0, 1)); };
  Input::ShowTypingAt({toPixel(caretArea.min), toPixel(caretArea.max)});
}

}  // namespace engine
