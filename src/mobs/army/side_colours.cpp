/*
 * Recolours a machine by giving its models painted copies of their meshes. The copies lie in the
 * resource cache under the paths of mesh and paint, so the original mesh keeps its colours for
 * other users.
 */
#include "mobs/army/side_colours.h"

#include "engine/core/log.h"
#include "engine/graphics/renderer.h"
#include "ports/factions.h"

namespace {
std::shared_ptr<engine::Mesh> Painted(const engine::Mesh& mesh, const Paint& paint) {
  auto copy = std::make_shared<engine::Mesh>(mesh);
  for (engine::Vertex& vertex : copy->vertices) {
    // Only exact matches are replaced, and the first matching entry counts. Each vertex is looked
    // up once, so a paint can swap two colours without undoing itself.
    const auto known = std::ranges::find_if(paint.colours, [&](const auto& colour) {
      return engine::PackedColor(colour.of) == vertex.color;
    });
    if (known != paint.colours.end()) vertex.color = known->becomes;
  }
  copy->Changed();
  // The mesh in `far` is painted by the same rule, down to the last one in the chain, or it would
  // keep the old colours.
  if (mesh.far) copy->far = Painted(*mesh.far, paint);
  return copy;
}

/// Returns the painted copy of a mesh, which all machines with the same paint share.
std::shared_ptr<engine::Mesh> PaintedCopy(const engine::Mesh& mesh, const Paint& paint) {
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
  for (auto* model : machine.GetAllInChildren<engine::Model>())
    if (model->mesh) model->mesh = PaintedCopy(*model->mesh, *side->paint);
}

namespace {
/// Paints a vehicle in the colours of the player's faction.
class PlayersColours : public engine::Component {
 public:
  DESCRIBE(PlayersColours, engine::Component)
  void OnStart() override { PaintForSide(Owner(), false); }
};
REGISTER_COMPONENT(PlayersColours)
}  // namespace
