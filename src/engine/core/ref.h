// Weak references, which know when their target is gone.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace engine {

/// Base of everything a `Ref` can point to. It has a slot in a global table. Destroying it advances
/// the slot's generation, which makes every Ref to it null.
class Referable {
 public:
  Referable();
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;
  virtual ~Referable();

  /// False from the moment the object is destroyed, though its memory is freed later.
  bool Alive() const { return Current(slot_, generation_); }
  /// An id that is unique among all living objects. It is reused after destruction.
  std::uint32_t InstanceId() const { return slot_; }

 protected:
  void EndReferences();

 private:
  template <class T>
  friend class Ref;
  static bool Current(std::uint32_t slot, std::uint32_t generation) {
    return generations_[slot] == generation;
  }

  static inline std::uint32_t* generations_ = nullptr;  // the generation of each slot
  std::uint32_t slot_, generation_;
};

struct EmptyReference : std::logic_error {
  using std::logic_error::logic_error;
};

/// A weak reference to an object, a component, or any base class of a component. It reads as null
/// from the moment the target is destroyed. Store these, never raw pointers.
template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (target) Bind(target);
  }
  Ref(T& target) { Bind(&target); }
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
      : Ref(static_cast<T*>(other.Get())) {}

  T* Get() const { return target_ && Referable::Current(slot_, generation_) ? target_ : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  operator T*() const { return Get(); }
  /// Accesses the target. Throws `EmptyReference` if there is none; the engine logs that and ends
  /// only the callback that threw.
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = Get()) return *target;
    throw EmptyReference("Used a reference to nothing");
  }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(std::nullptr_t) const { return !Get(); }
  bool operator==(T* other) const { return Get() == other; }

 private:
  void Bind(T* target) {
    const Referable* referable;
    if constexpr (std::is_convertible_v<T*, const Referable*>)
      referable = target;
    else
      referable = dynamic_cast<const Referable*>(target);
    if (!referable || !referable->Alive()) return;
    target_ = target;
    slot_ = referable->slot_;
    generation_ = referable->generation_;
  }

  T* target_ = nullptr;
  std::uint32_t slot_ = 0, generation_ = 0;
};

}  // namespace engine
