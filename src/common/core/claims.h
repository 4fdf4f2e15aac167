#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace Common {

class Claims;

/// Somebody's wish, as a lock that many may hold. It ends with this object, or when another one is
/// put in its place.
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
  /// It is held, and what it was claimed from still exists.
  explicit operator bool() const { return !count_.expired(); }

 private:
  struct Count {
    int claims = 0;
    std::function<void(bool)> changed;
  };
  friend class Claims;
  std::weak_ptr<Count> count_;
};

/// Something that several parts of the game may wish at once, such as "the player stands still": it
/// is so as long as one of them does. Nobody can end another one's wish.
///
///   Claims still;                        // the player's
///   Claim still_;                        // a cut-scene's
///   still_ = Claim(player.still);
///   if (player.still) ...
class Claims {
 public:
  /// `changed` is told when the first wish comes and when the last one ends.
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
