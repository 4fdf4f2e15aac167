#pragma once

#include "engine/core/template.h"
#include "quests/adventure/natural_place.h"
#include "worlds/storage/world_record.h"

/// In the world's scene: brings the people with wishes, and what belongs to their story, one after
/// the other. Each finds a place near the player that suits him, in old worlds too, and keeps it.
/// If the player builds there, he moves.
class AdventurePeople : public engine::Component {
 public:
  struct Guest {
    std::string object;              // template, which names him in the world's record, too
    int after = -1;                  // he comes when this quest is done; -1: at once
    engine::vec3 arrival{0, 16, 0};  // from where, seen from his place
    NaturalPlace place;
    DESCRIBE(Guest, void, object, after, arrival, place)
    REQUIRED(object)
  };
  std::vector<Guest> guests;
  std::string record = "adventure.people";  // another one for each group in a world
  DESCRIBE(AdventurePeople, engine::Component, guests, record)

  void OnStart() override;

 private:
  struct Spot {
    engine::vec3 position{0};
    float yaw = 0;
    DESCRIBE(Spot, void, position, yaw)
  };
  using Spots = Common::Utils::OrderedMap<std::string, Spot>;

  engine::Routine Receive();
  bool IsDue(const Guest& guest) const;
  /// At a new place, if there is one now.
  void Settle(const Guest& guest);
  void Bring(const Guest& guest, const Spot& spot);
  engine::Routine Arrive(engine::Ref<engine::Object> who, engine::vec3 from);

  std::map<std::string, engine::Ref<engine::Object>> here_;
  WorldRecord<Spots> spots_{""};
};
