#pragma once

#include "engine/core/template.h"
#include "quests/adventure/natural_place.h"
#include "worlds/storage/world_record.h"

/// Spawns a world's quest givers and story objects, one after the other. Each gets a suitable place
/// near the player, also in old worlds, and keeps it. If that place is blocked or dug away, the
/// object moves to a new one.
class AdventurePeople : public engine::Component {
 public:
  struct Guest {
    std::string object;              // the template's path; also the key of its saved place
    int after = -1;                  // spawns once the quest with this id is over; -1: at once
    engine::vec3 arrival{0, 16, 0};  // where it flies in from, relative to its place
    NaturalPlace place;
    DESCRIBE(Guest, void, object, after, arrival, place)
    REQUIRED(object)
  };
  std::vector<Guest> guests;
  /// The key under which the guests' places are saved. Each AdventurePeople in a world needs its
  /// own.
  std::string record = "adventure.people";
  DESCRIBE(AdventurePeople, engine::Component, guests, record)

  void OnStart() override;

 private:
  struct Spot {
    engine::vec3 position{0};
    float yaw = 0;
    DESCRIBE(Spot, void, position, yaw)
  };
  using Spots = Common::Utils::OrderedMap<std::string, Spot>;

  /// Spawns the guests with saved places, then checks once a second for new or displaced ones.
  engine::Routine SpawnGuests();
  bool IsDue(const Guest& guest) const;
  /// Finds a new place for the guest and spawns it there. Does nothing if there is no free place
  /// now.
  void Settle(const Guest& guest);
  void Bring(const Guest& guest, const Spot& spot);
  engine::Routine Arrive(engine::Ref<engine::Object> who, engine::vec3 from);

  std::map<std::string, engine::Ref<engine::Object>> spawned_;
  WorldRecord<Spots> spots_{""};
};
