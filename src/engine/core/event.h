// Events (observers, signals), for listeners that know the sender. docs/architecture.md lists the
// other ways to pass messages.
#pragma once

#include <functional>
#include <vector>

#include "engine/core/loop.h"
#include "engine/core/object.h"

namespace engine {

/// A list of listeners, called in the order they were added. Listeners may be added and removed
/// while it runs. One that was added for a component is removed when that component is destroyed.
template <class... Arguments>
class Event {
 public:
  using Listener = std::function<void(Arguments...)>;

  void Add(Listener listener) { listeners_.push_back({std::move(listener), {}, false}); }
  void Add(Component& owner, Listener listener) {
    listeners_.push_back({std::move(listener), owner, true});
  }
  void Clear() {
    for (auto& entry : listeners_) entry.call = nullptr;
    if (!running_) listeners_.clear();
  }
  bool Empty() const { return listeners_.empty(); }

  void operator()(Arguments... arguments) {
    ++running_;
    for (std::size_t i = 0, count = listeners_.size(); i < count; ++i) {
      auto& entry = listeners_[i];
      if (!entry.call || (entry.owned && !entry.owner)) continue;
      auto call = entry.call;  // a copy, as the listener may add or remove listeners while it runs
      Guarded([&] { call(arguments...); });
    }
    if (--running_ == 0)
      std::erase_if(listeners_, [](const Entry& e) { return !e.call || (e.owned && !e.owner); });
  }

 private:
  struct Entry {
    Listener call;
    Ref<Component> owner;
    bool owned;
  };
  std::vector<Entry> listeners_;
  int running_ = 0;
};

}  // namespace engine
