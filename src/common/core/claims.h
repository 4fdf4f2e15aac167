#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace Common {

class Claims;

/// One holder's share of a `Claims`, like a reference count. It is released when this object is
/// destroyed or assigned to.
class Claim {
 public:
  Claim() = default;
  explicit Claim(Claims& wish);
  Claim(Claim&& other) noexcept : count_(std::move(other.count_)) {}
  Claim& operator=(Claim&& other) noexcept {
    count_.swap(other.count_);
    other.Release();
    return *this;
  }
  ~Claim() { Release(); }

  void Release();
  /// True while the claim is held and its `Claims` still exists.
  explicit operator bool() const { return !count_.expired(); }

 private:
  struct Count {
    int claims = 0;
    std::function<void(bool)> changed;
  };
  friend class Claims;
  std::weak_ptr<Count> count_;
};

/// A flag that several parts of the game can set at once, such as "the player stands still". It is
/// true as long as any `Claim` on it is held, and no holder can release another's claim.
///
///   Claims still;                        // the player's
///   Claim still_;                        // a cut-scene's
///   still_ = Claim(player.still);
///   if (player.still) ...
class Claims {
 public:
  /// `changed` is called with true when the first claim is made, and with false when the last one
  /// is released.
  explicit Claims(std::function<void(bool)> changed = {}) { count_->changed = std::move(changed); }
  Claims(const Claims&) = delete;

  explicit operator bool() const { return count_->claims > 0; }

 private:
  friend class Claim;
  std::shared_ptr<Claim::Count> count_ = std::make_shared<Claim::Count>();
};

inline Claim::Claim(Claims& wish) : count_(wish.count_) {
  if (wish.count_->claims++ == 0 && wish.count_->changed) wish.count_->changed(true);
}

inline void Claim::Release() {
  if (auto count = std::exchange(count_, {}).lock();
      count && --count->claims == 0 && count->changed)
    count->changed(false);
}

}  // namespace Common
