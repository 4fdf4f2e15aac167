#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "common/core/claims.h"
#include "player/movement/places.h"

/// Decides who controls the player's body. Seats, cut-scenes, machines and vehicles each take a
/// Hold and release it in any order; the newest Hold carries the player. When the last one ends,
/// the player is put down at a free position.
///
///   Carried::Hold driver_;                                     // a member of the boat
///   driver_ = Carried::Take(Owner(), {.takesAlong = true});    // empty without a player
///   driver_ = {};                                              // the player gets out
///
/// The player follows the carrier but never becomes its child, and so survives its destruction.
class Carried : public engine::Component {
 public:
  DESCRIBE(Carried, engine::Component)

  /// The offset from a seated player's hips to the centre of the body.
  static constexpr engine::vec3 Seated{0, 0.42f, 0};
  /// How a carrier holds the player.
  struct Manner {
    engine::vec3 place{0};    // the offset from the carrier to the centre of the player's body
    bool turns = false;       // the player rotates with the carrier
    bool looksAhead = false;  // forces first person and locks the view ahead
    bool hidden = false;      // hides the player's figure
    /// True: the player gets off beside the carrier; false: where he was picked up.
    bool takesAlong = false;
    /// The player's figure sits facing the carrier's forward direction, wherever the player looks.
    bool sits = false;
    bool inCutscene = false;  // if true, the player can't interact with the world while carried
    /// Replaces the third-person camera's offset from the eyes, if set.
    std::optional<engine::vec3> seenFrom{};
    /// The first-person camera's offset while the player is carried, in the carrier's axes.
    engine::vec3 eyes{0};
  };

 private:
  struct Grip;

 public:
  /// A handle that keeps the player carried. The hold ends when the handle is destroyed or
  /// replaced, or when the carrier or the world is destroyed.
  class Hold {
   public:
    Hold() = default;
    Hold(Hold&& other) noexcept : grip_(std::move(other.grip_)) {}
    Hold& operator=(Hold&& other) noexcept {
      grip_.swap(other.grip_);  // the new hold is in place before the old one ends
      other.LetGo();
      return *this;
    }
    ~Hold() { LetGo(); }
    explicit operator bool() const;

   private:
    friend class Carried;
    void LetGo();
    std::weak_ptr<Grip> grip_;
  };

  /// Makes `carrier` carry the player for as long as the result is kept. The player gets off any
  /// mount first. The result is empty without a player.
  static Hold Take(engine::Object& carrier, const Manner& manner);
  /// Ends every Hold that carries the player, and puts the player down.
  void Free();

  /// Returns the object that carries the player, or null.
  engine::Object* Carrier() const;
  /// Returns how the player is carried now: the newest Hold's Manner, or a default one while he
  /// isn't carried.
  Manner Now() const;
  /// Returns where the player would stand if he stopped being carried now.
  Dunmarl::Standpoint PlaceOnFoot() const;

  void OnLateFrame() override;

 private:
  void LetGo(const Grip* grip);
  void NoteHome();
  void Follow();
  void PlaceFigure();

  std::vector<std::shared_ptr<Grip>> grips_;  // one for each Hold on the player, the newest last
  /// Where the player is put down when the last Hold ends: where he was picked up, or the carrier's
  /// position if Manner::takesAlong is set.
  Dunmarl::Standpoint home_{};
  /// The local position of the player's figure when standing, remembered while it sits.
  std::optional<engine::vec3> standingOffset_;
};
