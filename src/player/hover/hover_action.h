// A hover action offers buttons for what is under the crosshair or near the player. Each one is a
// class in its own file, and registers itself:
//
//   class DoorsHoverAction : public HoverAction {
//    public:
//     using HoverAction::HoverAction;
//     void Update(const RaycastHitInfo& aim) override {
//       HoverAction::Update(aim);
//       if (const auto door = FindTarget<Door>(aim, NearRange{2}, &Door::IsUnlocked); door.thing)
//         hoverContext.EnableUseAction(ButtonAction::Of<&Door::Open>(*door.thing), door.attention);
//     }
//   };
//   static const HoverActionKind<DoorsHoverAction> doors{HoverActionType::DOORS};
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "player/hover/hover_action_type.h"
#include "player/hover/removable.h"
#include "player/hover/targeting.h"

/// A button's callback: a member function bound to an object. Two are equal if object and function
/// are. It counts as empty once the object is destroyed.
class ButtonAction {
 public:
  ButtonAction() = default;
  /// Binds a member function, as in ButtonAction::Of<&Door::Open>(door).
  template <auto operation, class T>
  static ButtonAction Of(T& owner) {
    ButtonAction result;
    result.owner_ = owner;
    result.run_ = [](engine::Referable& who) { (static_cast<T&>(who).*operation)(); };
    return result;
  }
  explicit operator bool() const { return owner_ != nullptr; }
  void operator()() const {
    if (owner_) run_(*owner_);
  }
  bool operator==(const ButtonAction&) const = default;

 private:
  engine::Ref<engine::Referable> owner_;
  void (*run_)(engine::Referable&) = nullptr;
};

class HoverActionsConnector;

class HoverAction : public engine::Referable {
 public:
  explicit HoverAction(HoverActionsConnector& context) : hoverContext(context) {}

  /// Called every frame to offer buttons for what is aimed at. An offer lasts for that frame.
  virtual void Update(const RaycastHitInfo& aim) { hitInfo = aim; }
  /// Called every frame after all hover actions were updated, when it is known which offer got the
  /// use key. Does nothing by default.
  virtual void AfterUpdates() {}

 protected:
  HoverActionsConnector& hoverContext;
  RaycastHitInfo hitInfo;  // the latest aim, kept for the button callbacks
};

/// All registered hover actions, updated in the order of their HoverActionType.
class HoverActionKinds {
 public:
  struct Kind {
    HoverActionType type;
    std::function<std::unique_ptr<HoverAction>(HoverActionsConnector&)> make;
    /// Returns whether this edition of the game has the hover action; an empty function means it
    /// has.
    std::function<bool()> exists;
  };
  static const std::vector<Kind>& All();

 protected:
  explicit HoverActionKinds(Kind kind);
};

template <class T>
struct HoverActionKind : HoverActionKinds {
  HoverActionKind(HoverActionType type, std::function<bool()> exists = {})
      : HoverActionKinds(
            {type, [](HoverActionsConnector& context) { return std::make_unique<T>(context); },
             std::move(exists)}) {}
};
