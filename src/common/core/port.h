#pragma once

#include <utility>

namespace Common {

/// An interface to a feature that may be absent. `get()` returns the newest living object of a
/// class derived from the port. While there is none, it returns the port itself, whose virtual
/// functions give the default answers.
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
