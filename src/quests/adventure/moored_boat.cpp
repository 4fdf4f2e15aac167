#include "engine/core/object.h"
#include "voxel/core/standing.h"

namespace {

/// Shows a boat on the water nearest to its parent, and leaves it there however the parent turns.
class MooredBoat : public engine::Component {
 public:
  engine::Ref<engine::Object> boat;  // a child that is inactive until there is water for it
  DESCRIBE(MooredBoat, engine::Component, boat)
  REQUIRED(boat)

  void OnEnabled() override { StartRoutine(Moor()); }
  void OnLateFrame() override {
    boat->SetPosition(place_);
    boat->SetAngles({0, 0, 0});
  }

 private:
  engine::Routine Moor() {
    using namespace Dunmarl::Standing;
    constexpr float Interval = 1;  // seconds; the chunks around may load later than this object
    constexpr float SurfaceInCell = 0.85f;  // the water's height in its topmost cell
    std::optional<engine::vec3> water;
    while (!(water = Nearest(Owner().Position(), {2.6f, 0.8f, Element::Water})))
      co_await engine::Seconds(Interval);
    while (At(*water + engine::Up) == Matter::Water) *water += engine::Up;
    place_ = *water + SurfaceInCell * engine::Up;
    boat->SetActive(true);
  }

  engine::vec3 place_{0};
};
REGISTER_COMPONENT(MooredBoat)

}  // namespace
