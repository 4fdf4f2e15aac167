// Finds the wild animals of the loaded world. They are listed in its shop entry, or in its file
// "animals".
#include "common/core/json.h"
#include "engine/core/loop.h"
#include "ports/wild_animals.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/vfs/file_webgl.h"

namespace {
struct WorldAnimals : WildAnimals {
  std::vector<WildAnimal> OfThisWorld() override {
    using Common::Managers::Manager;
    if (Manager::Contains<SavedWorldManager>())
      if (auto world = Manager::Get<SavedWorldManager>().GetLoadedWorld();
          world && !world->animals.empty())
        return world->animals;
    const std::string file = Dunmarl::ChunkDataFiles::WorldFolder + "/animals";
    std::optional<std::vector<WildAnimal>> animals;
    if (Harrowfs::FileWebGL::Exists(file))
      engine::Guarded(
          [&] {
            animals = Common::Utils::JSONHelper::Deserialize<std::vector<WildAnimal>>(
                Harrowfs::FileWebGL::ReadAllText(file));
          },
          "The world's animals can't be read");
    return animals.value_or(std::vector<WildAnimal>());
  }
};
WorldAnimals worldAnimals;
}  // namespace
