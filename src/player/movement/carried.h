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
    engine::vec3 place{0};    // the offset from the carrier to the body's centre
    bool turns = false;       // the player rotates with the carrier
    bool looksAhead = false;  // forces first person and locks the view ahead
    bool hidden = false;      // hides the player's figure
    bool takesAlong = false;  // the player gets off beside the carrier, not at the starting point
    bool sits = false;        // the figure sits facing the carrier's way, wherever the player looks
    bool inCutscene = false;  // the player can't use things
    // Replaces the third-person camera's offset from the eyes
    std::optional<engine::vec3> seenFrom{};
    engine::vec3 eyes{0};  // the first-person camera's offset, in the carrier's axes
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
  /// Ends all holds and puts the player down.
  void Free();

  /// Returns the object that carries the player, or null.
  engine::Object* Carrier() const;
  /// Returns the newest hold's Manner, or a default one while the player isn't carried.
  Manner Now() const;
  /// Returns where the player would stand if all holds ended now.
  Dunmarl::Standpoint PlaceOnFoot() const;

  void OnLateFrame() override;

 private:
  void LetGo(const Grip* grip);
  void NoteHome();
  void Follow();
  void PlaceFigure();

  std::vector<std::shared_ptr<Grip>> grips_;  // the newest last
  Dunmarl::Standpoint home_{};                // where the player is put down after the last hold
  std::optional<engine::vec3> feet_;  // the figure's standing local position, kept while it sits
};
