#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "common/core/claims.h"
#include "player/movement/places.h"

/// On the player's object: who has his body. Seats, cut-scenes, machines and vehicles take hold of
/// it, and each lets go when it likes. The last who took hold and still exists has him. When nobody
/// has him any more he stands on his own feet again, where there is room for him.
///
///   Carried::Hold driver_;                                     // a member of the boat
///   driver_ = Carried::Take(Owner(), {.takesAlong = true});    // none without a player
///   driver_ = {};                                              // he gets out beside it
///
/// He follows the carrier and never becomes its child: so he outlives it, and stays in his scene.
class Carried : public engine::Component {
 public:
  DESCRIBE(Carried, engine::Component)

  /// From the hips of who sits to the middle of his body.
  static constexpr engine::vec3 Seated{0, 0.42f, 0};
  struct Manner {
    engine::vec3 place{0};    // of the middle of his body, seen from the carrier
    bool turns = false;       // with the carrier
    bool looksAhead = false;  // through his own eyes; else he looks around as he likes
    bool hidden = false;      // nobody sees him
    bool takesAlong = false;  // he gets out beside the carrier; else he comes back to where he was
    bool sits = false;        // as the carrier is turned, wherever his eyes look
    bool inCutscene = false;  // he can't use things
    // Of the camera behind him, seen from his eyes; in place of the usual one
    std::optional<engine::vec3> seenFrom{};
    engine::vec3 eyes{0};  // how far his own eyes are moved, as the carrier is turned
  };

 private:
  struct Grip;

 public:
  /// The right to him. It ends with this object, with the carrier and with the world.
  class Hold {
   public:
    Hold() = default;
    Hold(Hold&& other) noexcept : grip_(std::move(other.grip_)) {}
    Hold& operator=(Hold&& other) noexcept {
      grip_.swap(other.grip_);  // in this order he goes from hand to hand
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

  static Hold Take(engine::Object& carrier, const Manner& manner);
  /// Everybody lets go of him.
  void Free();

  /// None while he has his body himself.
  engine::Object* Carrier() const;
  /// How he is held now; nothing special while he isn't.
  Manner Now() const;
  /// Where he would stand if everybody let go of him.
  Dunmarl::Standpoint PlaceOnFoot() const;

  void OnLateFrame() override;

 private:
  void LetGo(const Grip* grip);
  void NoteHome();
  void Follow();
  void PlaceFigure();

  std::vector<std::shared_ptr<Grip>> grips_;  // the newest last
  Dunmarl::Standpoint home_{};                // where he belongs, while he is held
  std::optional<engine::vec3> feet_;          // of his figure when it stands, while it sits
};
