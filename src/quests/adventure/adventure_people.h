#pragma once

#include "engine/core/template.h"
#include "quests/adventure/natural_place.h"
#include "worlds/storage/world_record.h"

/// Spawns a world's quest givers and story objects, one after the other. Each gets a suitable place
/// near the player, also in old worlds, and keeps it. If that place is blocked or dug away, the
/// object moves to a new one, but a person hops down into a hole that isn't deep.
class AdventurePeople : public engine::Component {
 public:
  struct Guest {
    /// The path of the template to spawn; also the key under which its position is saved.
    std::string object;
    /// The id of the quest that must be over before `object` spawns; -1 spawns it at once.
    int after = -1;
    /// The offset from its final position at which `object` starts to fly in.
    engine::vec3 arrival{0, 16, 0};
    /// The guest near whom `object` is placed. If this is empty, the player.
    std::string near;
    NaturalPlace place;
    DESCRIBE(Guest, void, object, after, arrival, near, place)
    REQUIRED(object)
  };
  std::vector<Guest> guests;
  /// The save key for the positions of the quest givers and story objects in `guests`. Each
  /// AdventurePeople in a world needs its own.
  std::string record = "adventure.people";
  DESCRIBE(AdventurePeople, engine::Component, guests, record)

  void OnStart() override;

 private:
  struct Spot {
    engine::vec3 position{0};
    float yaw = 0;
    int depth = 0;  // how many cells the player has dug away below the first position
    DESCRIBE(Spot, void, position, yaw, depth)
  };
  using Spots = Common::Utils::OrderedMap<std::string, Spot>;

  /// Spawns those of `guests` that have a saved position, then checks once a second for any that
  /// are newly due or need a new position.
  engine::Routine SpawnGuests();
  bool IsDue(const Guest& guest) const;
  /// Whether the guest stands on its spot, and this is now blocked or has lost its ground.
  bool NeedsToMove(const Guest& guest) const;
  /// Lets a person hop down to the ground of a hole that the player has dug there. Returns false if
  /// the hole is too deep, or if the guest isn't a person.
  bool LetDown(const Guest& guest);
  /// Finds a new position for a quest giver or story object, and spawns it there. Does nothing if
  /// no position is free now.
  void PlaceGuest(const Guest& guest);
  void Spawn(const Guest& guest, const Spot& spot);
  /// Lets the guest fly in. If it comes with a balloon and `isAnnounced` is true, a toast says so.
  engine::Routine Arrive(const Guest& guest, bool isAnnounced);

  std::map<std::string, engine::Ref<engine::Object>> spawned_;
  WorldRecord<Spots> spots_{""};
};
