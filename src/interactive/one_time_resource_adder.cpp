#include "engine/store/store.h"
#include "player/inventory/player_data.h"

/// Gives the player some resources once. The store records that they were given.
class OneTimeResourceAdder : public engine::Component {
 public:
  std::vector<Resource> resources;
  DESCRIBE(OneTimeResourceAdder, engine::Component, resources)

  void OnCreated() override {
    constexpr auto Given = "added.bonus.resources";
    if (engine::Store::GetInt(Given)) return;
    for (const Resource& resource : resources)
      PlayerData::get().playerItems.AddResource(resource.id, resource.count);
    engine::Store::Set(Given, 1);
  }
};
REGISTER_COMPONENT(OneTimeResourceAdder)
