/*
 * Turns a level floor into a navigation mesh with Recast and moves a Detour crowd of walkers over
 * it. Floor::Baked builds mesh and crowd on first use and keeps them until Changed; Floor::OnFrame
 * advances the crowd. A walker has one agent in that crowd: its OnFrame enters the current crowd
 * if needed, requests a path, and copies the agent's position to its object. Walkers hold the
 * baked data only weakly, so after a rebuild they enter the new crowd and request their path
 * again.
 */
#include "engine/navigation/floor.h"

#include <recastnavigation/DetourCrowd.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/sketch/sketch.h"

namespace engine {
namespace {

/// In units: the size of the grid cells from which the walkable area is computed, the height of a
/// walker, and the largest radius that a walker can have.
constexpr float CellSize = 0.1f, WalkerHeight = 1.8f, MaxRadius = 0.6f;
constexpr int MaxWalkers = 64;
/// Walkers move in steps of at most this many seconds. A longer frame takes several steps.
constexpr float MaxStep = 0.05f;
/// A walker stops when it is less than this many units away from its goal.
constexpr float ArrivalDistance = 0.12f;
/// The seconds without progress after which a walker passes through others, and after which it
/// gives up.
constexpr float PassThroughTimeout = 0.8f, GiveUpTimeout = 2.5f;

template <class T, void (*Free)(T*)>
struct Deleter {
  void operator()(T* object) const { Free(object); }
};
using Heightfield = std::unique_ptr<rcHeightfield, Deleter<rcHeightfield, rcFreeHeightField>>;
using OpenHeights =
    std::unique_ptr<rcCompactHeightfield, Deleter<rcCompactHeightfield, rcFreeCompactHeightfield>>;
using Contours = std::unique_ptr<rcContourSet, Deleter<rcContourSet, rcFreeContourSet>>;
using Polygons = std::unique_ptr<rcPolyMesh, Deleter<rcPolyMesh, rcFreePolyMesh>>;
using NavigationMesh = std::unique_ptr<dtNavMesh, Deleter<dtNavMesh, dtFreeNavMesh>>;
using Crowd = std::unique_ptr<dtCrowd, Deleter<dtCrowd, dtFreeCrowd>>;

/// Returns the walkable part of the floor as polygons; null if there is none.
Polygons WalkablePolygons(vec3 center, vec2 size, float margin,
                          const std::vector<Bounds>& furniture) {
  // The grid starts one cell below the floor, because each column gets a solid span from 0 to 1
  // cells. The top of that span, where walkers stand, is then at center.y.
  const vec3 low = center - vec3(size.x, 0, size.y) * 0.5f - vec3(0, CellSize, 0);
  const vec3 high = center + vec3(size.x, 0, size.y) * 0.5f + vec3(0, WalkerHeight, 0);
  const int width = static_cast<int>(std::ceil(size.x / CellSize)),
            depth = static_cast<int>(std::ceil(size.y / CellSize));
  const int height = static_cast<int>(WalkerHeight / CellSize);

  rcContext context(false);
  Heightfield ground(rcAllocHeightfield());
  if (!rcCreateHeightfield(&context, *ground, width, depth, &low.x, &high.x, CellSize, CellSize))
    return {};
  for (int z = 0; z < depth; ++z)
    for (int x = 0; x < width; ++x) rcAddSpan(&context, *ground, x, z, 0, 1, RC_WALKABLE_AREA, 1);

  OpenHeights open(rcAllocCompactHeightfield());
  if (!rcBuildCompactHeightfield(&context, height, 1, *ground, *open)) return {};
  for (const Bounds& box : furniture) {
    vec3 from = box.Min(), to = box.Max();
    if (from.y > center.y + WalkerHeight || to.y < center.y + CellSize) continue;
    // Recast marks only cells whose floor height lies inside the box. A table top from 0.7 to 0.8
    // above the floor would miss them, so each box is extended down through the floor.
    from.y = low.y - 1;
    rcMarkBoxArea(&context, &from.x, &to.x, RC_NULL_AREA, *open);
  }
  // This must follow the marking, so that the margin is kept from furniture as well as from the
  // floor's rim. It is rounded up to whole cells: 0.25 becomes 3 cells, or 0.3 units.
  rcErodeWalkableArea(&context, static_cast<int>(std::ceil(margin / CellSize)), *open);

  Contours contours(rcAllocContourSet());
  Polygons polygons(rcAllocPolyMesh());
  if (!rcBuildDistanceField(&context, *open) || !rcBuildRegions(&context, *open, 0, 0, 0) ||
      !rcBuildContours(&context, *open, 1.2f, 0, *contours) ||
      !rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons) || !polygons->npolys)
    return {};
  // Recast leaves the flags at 0, and Detour's default filter accepts only polygons with some flag
  // set, so without this no path would be found.
  std::fill_n(polygons->flags, polygons->npolys, static_cast<unsigned short>(1));
  return polygons;
}

NavigationMesh BuildNavigationMesh(const rcPolyMesh& polygons) {
  dtNavMeshCreateParams parameters{};
  parameters.verts = polygons.verts;
  parameters.vertCount = polygons.nverts;
  parameters.polys = polygons.polys;
  parameters.polyFlags = polygons.flags;
  parameters.polyAreas = polygons.areas;
  parameters.polyCount = polygons.npolys;
  parameters.nvp = polygons.nvp;
  std::copy_n(polygons.bmin, 3, parameters.bmin);
  std::copy_n(polygons.bmax, 3, parameters.bmax);
  parameters.walkableHeight = WalkerHeight;
  parameters.walkableClimb = parameters.cs = parameters.ch = CellSize;
  parameters.buildBvTree = true;

  unsigned char* data = nullptr;
  int length = 0;
  if (!dtCreateNavMeshData(&parameters, &data, &length)) return {};
  NavigationMesh mesh(dtAllocNavMesh());
  // With DT_TILE_FREE_DATA the mesh frees the data when it is destroyed, but only if init has
  // succeeded. Otherwise the data must be freed here.
  if (dtStatusFailed(mesh->init(data, length, DT_TILE_FREE_DATA))) {
    dtFree(data);
    return {};
  }
  return mesh;
}

const Sketch floors("floors");

}  // namespace

struct BakedFloor {
  NavigationMesh mesh;  // null if there is no walkable floor
  // Null as well when there is no mesh. It is declared after the mesh so that it is destroyed
  // first, since its queries point into the mesh.
  Crowd crowd;

  /// Finds the walkable point nearest to `position`, and its polygon.
  dtPolyRef Nearest(vec3 position, vec3& found) const {
    // The search reaches 50 units sideways but only 2 up and down. If it finds nothing, the result
    // is 0 and `found` keeps its value, so callers fill it in beforehand.
    const vec3 range(50, 2, 50);
    dtPolyRef polygon = 0;
    crowd->getNavMeshQuery()->findNearestPoly(&position.x, &range.x, crowd->getFilter(0), &polygon,
                                              &found.x);
    return polygon;
  }

  void Draw() const {
    // as_const picks the public overload of getTile; the other one is private.
    const dtMeshTile& tile = *std::as_const(*mesh).getTile(0);
    for (int i = 0; i < tile.header->polyCount; ++i) {
      const dtPoly& polygon = tile.polys[i];
      std::vector<vec3> corners;
      for (int corner = 0; corner <= polygon.vertCount; ++corner) {
        const float* at = &tile.verts[polygon.verts[corner % polygon.vertCount] * 3];
        corners.emplace_back(at[0], at[1], at[2]);
      }
      floors.Path(corners);
    }
  }
};

Floor::Floor() = default;
Floor::~Floor() = default;

void Floor::Changed() { baked_.reset(); }

BakedFloor& Floor::Baked() {
  if (baked_) return *baked_;
  std::vector<Bounds> furniture;
  for (Collider* collider : Owner().GetAllInChildren<Collider>())
    if (!collider->trigger && !collider->Owner().GetInParents<Walker>(Search::All))
      furniture.push_back(collider->WorldBounds());

  // Set even if no mesh results, so that the attempt and its warning aren't repeated in every
  // frame, only after Changed.
  baked_ = std::make_shared<BakedFloor>();
  if (Polygons polygons = WalkablePolygons(Owner().Position(), size, margin, furniture))
    baked_->mesh = BuildNavigationMesh(*polygons);
  if (!baked_->mesh) {
    Log::Warning(Owner().Name() + ": nobody can walk here, the floor is full or has no size");
    return *baked_;
  }
  baked_->crowd.reset(dtAllocCrowd());
  baked_->crowd->init(MaxWalkers, MaxRadius, baked_->mesh.get());
  return *baked_;
}

void Floor::OnFrame() {
  BakedFloor& baked = Baked();
  if (!baked.mesh) return;
  // A frame of 0.12 seconds takes steps of 0.05, 0.05 and 0.02.
  for (float left = Clock::Delta(); left > 0; left -= MaxStep)
    baked.crowd->update(std::min(left, MaxStep), nullptr);
  if (floors.On()) baked.Draw();
}

void Walker::GoTo(vec3 destination) {
  destination_ = destination;
  going_ = true;
  pathRequested_ = false;
}

void Walker::Stop() {
  going_ = false;
  if (auto navigation = navigation_.lock(); navigation && agent_ >= 0)
    navigation->crowd->resetMoveTarget(agent_);
}

void Walker::OnDisabled() { Leave(); }

void Walker::Leave() {
  if (auto navigation = navigation_.lock(); navigation && agent_ >= 0)
    navigation->crowd->removeAgent(agent_);
  navigation_.reset();
  agent_ = -1;
}

void Walker::Enter(Floor& floor) {
  Leave();
  floor.Baked();
  if (!floor.baked_->mesh) return;
  dtCrowdAgentParams parameters{};
  parameters.radius = radius;
  parameters.height = WalkerHeight;
  parameters.maxAcceleration = acceleration;
  parameters.maxSpeed = speed;
  parameters.collisionQueryRange = radius * 8;
  parameters.pathOptimizationRange = radius * 30;
  // Separation is off, because two walkers that pass each other would block each other for seconds.
  parameters.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS |
                           DT_CROWD_OPTIMIZE_TOPO | DT_CROWD_OBSTACLE_AVOIDANCE;
  navigation_ = floor.baked_;
  lastPosition_ = Owner().Position();
  vec3 start = lastPosition_;
  floor.baked_->Nearest(lastPosition_, start);
  agent_ = floor.baked_->crowd->addAgent(&start.x, &parameters);
  pathRequested_ = false;
}

// Needs a live navigation_ and a valid agent_, which OnFrame checks before. If no walkable point
// is found near the destination, no target is set, and it is left to CheckProgress to end the
// walk.
void Walker::RequestPath() {
  pathRequested_ = true;
  blockedSeconds_ = 0;
  shortestDistance_ = 1e9f;
  reachable_ = destination_;
  BakedFloor& navigation = *navigation_.lock();
  if (dtPolyRef polygon = navigation.Nearest(destination_, reachable_))
    navigation.crowd->requestMoveTarget(agent_, polygon, &reachable_.x);
}

void Walker::CheckProgress(vec3 position) {
  const float distance =
      glm::distance(vec2(position.x, position.z), vec2(reachable_.x, reachable_.z));
  // Progress is measured against the shortest distance so far, so small steps add up: after 3.00,
  // 2.99 doesn't count yet, but 2.97 does. Swaying to and fro doesn't reset the timer.
  if (distance < shortestDistance_ - 0.02f) {
    shortestDistance_ = distance;
    blockedSeconds_ = 0;
  } else {
    blockedSeconds_ += Clock::Delta();
  }
  if (distance < ArrivalDistance || blockedSeconds_ > GiveUpTimeout) Stop();
}

void Walker::OnFrame() {
  if (!floor_) floor_ = FindFirst<Floor>();
  if (!floor_) return;
  const bool passesThrough = going_ && blockedSeconds_ > PassThroughTimeout;
  // A new crowd, a missing agent or an object moved by other code all call for a fresh agent. With
  // the old agent, a move by other code would be undone by SetPosition below.
  if (navigation_.lock() != floor_->baked_ || agent_ < 0 || Owner().Position() != lastPosition_)
    Enter(*floor_);
  auto navigation = navigation_.lock();
  if (!navigation || agent_ < 0) return;

  dtCrowdAgent& agent = *navigation->crowd->getEditableAgent(agent_);
  agent.params.maxSpeed = speed;
  agent.params.maxAcceleration = acceleration;
  // With range 0 the agent finds no neighbours to avoid or collide with, though the mesh still
  // confines it. The range returns once CheckProgress sees progress.
  agent.params.collisionQueryRange = passesThrough ? 0 : radius * 8;
  if (going_ && !pathRequested_) RequestPath();

  const vec3 position(agent.npos[0], floor_->Owner().Position().y, agent.npos[2]);
  const vec2 velocity(agent.vel[0], agent.vel[2]);
  if (going_) CheckProgress(position);
  Owner().SetPosition(position);
  // Read back rather than copied from `position`: the comparison above is exact, so a rounding
  // difference in the stored position would make the walker enter again in each frame.
  lastPosition_ = Owner().Position();
  if (glm::length(velocity) > 0.2f) {
    const float yaw = glm::degrees(std::atan2(velocity.x, velocity.y));
    // Takes the shorter way round: from -170 to 170 degrees is a turn of -20, not of 340.
    const float turn = std::remainder(yaw - Owner().Angles().y, 360.0f);
    const float maxTurn = turning * Clock::Delta();
    Owner().SetAngles({0, Owner().Angles().y + std::clamp(turn, -maxTurn, maxTurn), 0});
  }
}

REGISTER_COMPONENT(Floor)
REGISTER_COMPONENT(Walker)

}  // namespace engine
