// Ownership of GPU objects.
#pragma once

#include <utility>

namespace engine {

/// Owns one GL object. It may be destroyed on any thread; the render thread deletes the GL object
/// later. A copy starts out empty, so classes that hold one can be copied.
class GpuObject {
 public:
  enum Kind { Texture, Buffer, Arrays, Program, Framebuffer };

  explicit GpuObject(Kind kind) : kind_(kind) {}
  GpuObject(const GpuObject& other) : kind_(other.kind_) {}
  GpuObject(GpuObject&& other) noexcept
      : kind_(other.kind_), id_(std::exchange(other.id_, 0)), window_(other.window_) {}
  GpuObject& operator=(GpuObject other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(id_, other.id_);
    std::swap(window_, other.window_);
    return *this;
  }
  ~GpuObject();

  /// False before the first `Make`, and when the window it was made for is gone.
  bool Made() const { return id_ && window_ == window; }
  /// Creates the GL object unless it exists. Returns true if it was created.
  bool Make();
  unsigned Id() const { return id_; }

  /// Deletes the GL objects whose owners are gone. The renderer calls it each frame.
  static void DeleteUnowned();
  /// Counts the windows that were opened. GL objects are valid only for their own window.
  static inline int window = 0;

 private:
  Kind kind_;
  unsigned id_ = 0;
  int window_ = 0;
};

}  // namespace engine
