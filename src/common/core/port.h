#pragma once

#include <utility>

namespace Common {

/// What one part of the game asks of another one that it doesn't know, and that may be absent: an
/// object of a class derived from a port is asked as long as it lives. Until then each answer is
/// the one the port itself gives. Of all the living objects of its kind, the one made last is
/// asked.
///
///   struct Chests : Port<Chests> {
///     virtual bool CanPutChestThere(const std::string& /*cell*/) { return true; }
///   };
///   struct ForestChests : Chests { ... };
///   static ForestChests chests;
///   if (Chests::get().CanPutChestThere(cell)) ...
template <class Kind>
class Port {
 public:
  static Kind& get() {
    if (!current) static Kind nobody;
    return static_cast<Kind&>(*current);
  }

 protected:
  Port() : before_(std::exchange(current, this)) {}
  Port(const Port&) = delete;
  ~Port() {
    Port** link = &current;
    while (*link != this) link = &(*link)->before_;
    *link = before_;
  }

 private:
  static inline Port* current = nullptr;
  Port* before_;
};

}  // namespace Common
