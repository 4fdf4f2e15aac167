// What the drawing code keeps on the graphics card.
#pragma once

#include <utility>

namespace engine {

/// Owns one thing on the card. It may go on any thread; the drawing thread deletes it later.
/// A copy owns nothing yet, so whatever holds one of these can be copied.
class OnCard {
 public:
  enum Kind { Texture, Buffer, Arrays, Program, Framebuffer };

  explicit OnCard(Kind kind) : kind_(kind) {}
  OnCard(const OnCard& other) : kind_(other.kind_) {}
  OnCard(OnCard&& other) noexcept
      : kind_(other.kind_), id_(std::exchange(other.id_, 0)), window_(other.window_) {}
  OnCard& operator=(OnCard other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(id_, other.id_);
    std::swap(window_, other.window_);
    return *this;
  }
  ~OnCard();

  /// False before the first `Make`, and when the window it was made for is gone.
  bool Made() const { return id_ && window_ == window; }
  /// Makes it if there is none; true if it did.
  bool Make();
  unsigned Id() const { return id_; }

  /// Deletes what lost its owner. The drawing code calls it each frame.
  static void DeleteUnowned();
  /// Counts the windows opened; things on the card go with their window.
  static inline int window = 0;

 private:
  Kind kind_;
  unsigned id_ = 0;
  int window_ = 0;
};

}  // namespace engine
