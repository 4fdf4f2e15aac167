#include "mobs/army/side_colours.h"

#include "engine/core/log.h"
#include "engine/graphics/renderer.h"
#include "ports/factions.h"

namespace {
std::shared_ptr<engine::Mesh> Painted(const engine::Mesh& mesh, const Paint& paint) {
  auto copy = std::make_shared<engine::Mesh>(mesh);
  for (engine::Vertex& vertex : copy->vertices) {
    const auto known = std::ranges::find_if(paint.colours, [&](const auto& one) {
      return engine::PackedColor(one.of) == vertex.color;
    });
    if (known != paint.colours.end()) vertex.color = known->becomes;
  }
  copy->Changed();
  if (mesh.far) copy->far = Painted(*mesh.far, paint);
  return copy;
}

/// All that are painted alike share it.
std::shared_ptr<engine::Mesh> InItsColours(const engine::Mesh& mesh, const Paint& paint) {
  const std::string path = engine::Join(mesh.path, " in ", paint.path);
  auto painted = engine::Resources::Cached(typeid(engine::Mesh), path);
  if (!painted)
    engine::Resources::AddToCache(typeid(engine::Mesh), path, painted = Painted(mesh, paint));
  return std::static_pointer_cast<engine::Mesh>(painted);
}
}  // namespace

void PaintForSide(engine::Object& machine, bool enemies) {
  const Uniform* side = Factions::get().UniformOf(enemies);
  if (!side || !side->paint) return;
  for (auto* part : machine.GetAllInChildren<engine::Model>())
    if (part->mesh) part->mesh = InItsColours(*part->mesh, *side->paint);
}

namespace {
/// On a vehicle of the player's.
class PlayersColours : public engine::Component {
 public:
  DESCRIBE(PlayersColours, engine::Component)
  void OnStart() override { PaintForSide(Owner(), false); }
};
REGISTER_COMPONENT(PlayersColours)
}  // namespace
