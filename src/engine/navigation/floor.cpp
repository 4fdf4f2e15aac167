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

constexpr float Cell = 0.1f, WalkerHeight = 1.8f, WidestRadius = 0.6f;
constexpr int MostWalkers = 64;
constexpr float LongestStep = 0.05f;
/// So near he has arrived.
constexpr float AtGoal = 0.12f;
/// Seconds without getting nearer until he slips through others, and until he gives up.
constexpr float SlipsAfter = 0.8f, GivesUpAfter = 2.5f;

template <class T, void (*Free)(T*)>
struct Freed {
  void operator()(T* object) const { Free(object); }
};
using Heights = std::unique_ptr<rcHeightfield, Freed<rcHeightfield, rcFreeHeightField>>;
using OpenHeights =
    std::unique_ptr<rcCompactHeightfield, Freed<rcCompactHeightfield, rcFreeCompactHeightfield>>;
using Contours = std::unique_ptr<rcContourSet, Freed<rcContourSet, rcFreeContourSet>>;
using Polygons = std::unique_ptr<rcPolyMesh, Freed<rcPolyMesh, rcFreePolyMesh>>;
using Ways = std::unique_ptr<dtNavMesh, Freed<dtNavMesh, dtFreeNavMesh>>;
using Crowd = std::unique_ptr<dtCrowd, Freed<dtCrowd, dtFreeCrowd>>;

/// The free part of the floor as polygons; none if there is nowhere to stand.
Polygons FreePolygons(vec3 middle, vec2 size, float margin, const std::vector<Bounds>& furniture) {
  const vec3 low = middle - vec3(size.x, 0, size.y) * 0.5f - vec3(0, Cell, 0);
  const vec3 high = middle + vec3(size.x, 0, size.y) * 0.5f + vec3(0, WalkerHeight, 0);
  const int width = static_cast<int>(std::ceil(size.x / Cell)),
            depth = static_cast<int>(std::ceil(size.y / Cell));
  const int height = static_cast<int>(WalkerHeight / Cell);

  rcContext context(false);
  Heights ground(rcAllocHeightfield());
  if (!rcCreateHeightfield(&context, *ground, width, depth, &low.x, &high.x, Cell, Cell)) return {};
  for (int z = 0; z < depth; ++z)
    for (int x = 0; x < width; ++x) rcAddSpan(&context, *ground, x, z, 0, 1, RC_WALKABLE_AREA, 1);

  OpenHeights open(rcAllocCompactHeightfield());
  if (!rcBuildCompactHeightfield(&context, height, 1, *ground, *open)) return {};
  for (const Bounds& box : furniture) {
    vec3 from = box.Min(), to = box.Max();
    if (from.y > middle.y + WalkerHeight || to.y < middle.y + Cell) continue;
    from.y = low.y - 1;
    rcMarkBoxArea(&context, &from.x, &to.x, RC_NULL_AREA, *open);
  }
  rcErodeWalkableArea(&context, static_cast<int>(std::ceil(margin / Cell)), *open);

  Contours contours(rcAllocContourSet());
  Polygons polygons(rcAllocPolyMesh());
  if (!rcBuildDistanceField(&context, *open) || !rcBuildRegions(&context, *open, 0, 0, 0) ||
      !rcBuildContours(&context, *open, 1.2f, 0, *contours) ||
      !rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons) || !polygons->npolys)
    return {};
  std::fill_n(polygons->flags, polygons->npolys, static_cast<unsigned short>(1));
  return polygons;
}

Ways WaysOn(const rcPolyMesh& polygons) {
  dtNavMeshCreateParams made{};
  made.verts = polygons.verts;
  made.vertCount = polygons.nverts;
  made.polys = polygons.polys;
  made.polyFlags = polygons.flags;
  made.polyAreas = polygons.areas;
  made.polyCount = polygons.npolys;
  made.nvp = polygons.nvp;
  std::copy_n(polygons.bmin, 3, made.bmin);
  std::copy_n(polygons.bmax, 3, made.bmax);
  made.walkableHeight = WalkerHeight;
  made.walkableClimb = made.cs = made.ch = Cell;
  made.buildBvTree = true;

  unsigned char* data = nullptr;
  int length = 0;
  if (!dtCreateNavMeshData(&made, &data, &length)) return {};
  Ways ways(dtAllocNavMesh());
  if (dtStatusFailed(ways->init(data, length, DT_TILE_FREE_DATA))) {
    dtFree(data);
    return {};
  }
  return ways;
}

const Sketch floors("floors");

}  // namespace

struct BakedFloor {
  Ways ways;  // none if there is nowhere to stand
  Crowd crowd;

  dtPolyRef Nearest(vec3 place, vec3& found) const {
    const vec3 reach(50, 2, 50);
    dtPolyRef polygon = 0;
    crowd->getNavMeshQuery()->findNearestPoly(&place.x, &reach.x, crowd->getFilter(0), &polygon,
                                              &found.x);
    return polygon;
  }

  void Draw() const {
    const dtNavMesh& mesh = *ways;
    const dtMeshTile& tile = *mesh.getTile(0);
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

  baked_ = std::make_shared<BakedFloor>();
  if (Polygons polygons = FreePolygons(Owner().Position(), size, margin, furniture))
    baked_->ways = WaysOn(*polygons);
  if (!baked_->ways) {
    Log::Warning(Owner().Name() + ": nobody can walk here, the floor is full or has no size");
    return *baked_;
  }
  baked_->crowd.reset(dtAllocCrowd());
  baked_->crowd->init(MostWalkers, WidestRadius, baked_->ways.get());
  return *baked_;
}

void Floor::OnFrame() {
  BakedFloor& baked = Baked();
  if (!baked.ways) return;
  for (float left = Clock::Delta(); left > 0; left -= LongestStep)
    baked.crowd->update(std::min(left, LongestStep), nullptr);
  if (floors.On()) baked.Draw();
}

void Walker::GoTo(vec3 place) {
  aim_ = place;
  going_ = true;
  asked_ = false;
}

void Walker::Stop() {
  going_ = false;
  if (auto on = on_.lock(); on && agent_ >= 0) on->crowd->resetMoveTarget(agent_);
}

void Walker::OnDisabled() { Leave(); }

void Walker::Leave() {
  if (auto on = on_.lock(); on && agent_ >= 0) on->crowd->removeAgent(agent_);
  on_.reset();
  agent_ = -1;
}

void Walker::Enter(Floor& floor) {
  Leave();
  floor.Baked();
  if (!floor.baked_->ways) return;
  dtCrowdAgentParams how{};
  how.radius = radius;
  how.height = WalkerHeight;
  how.maxAcceleration = acceleration;
  how.maxSpeed = speed;
  how.collisionQueryRange = radius * 8;
  how.pathOptimizationRange = radius * 30;
  // Without separation: two who want to pass each other would hold each other up for seconds.
  how.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO |
                    DT_CROWD_OBSTACLE_AVOIDANCE;
  on_ = floor.baked_;
  shown_ = Owner().Position();
  vec3 start = shown_;
  floor.baked_->Nearest(shown_, start);
  agent_ = floor.baked_->crowd->addAgent(&start.x, &how);
  asked_ = false;
}

void Walker::AskTheWay() {
  asked_ = true;
  heldUp_ = 0;
  nearest_ = 1e9f;
  goal_ = aim_;
  BakedFloor& on = *on_.lock();
  if (dtPolyRef polygon = on.Nearest(aim_, goal_))
    on.crowd->requestMoveTarget(agent_, polygon, &goal_.x);
}

void Walker::Measure(vec3 place) {
  const float left = glm::distance(vec2(place.x, place.z), vec2(goal_.x, goal_.z));
  if (left < nearest_ - 0.02f) {
    nearest_ = left;
    heldUp_ = 0;
  } else {
    heldUp_ += Clock::Delta();
  }
  if (left < AtGoal || heldUp_ > GivesUpAfter) Stop();
}

void Walker::OnFrame() {
  if (!floor_) floor_ = FindFirst<Floor>();
  if (!floor_) return;
  const bool slips = going_ && heldUp_ > SlipsAfter;
  if (on_.lock() != floor_->baked_ || agent_ < 0 || Owner().Position() != shown_) Enter(*floor_);
  auto on = on_.lock();
  if (!on || agent_ < 0) return;

  dtCrowdAgent& agent = *on->crowd->getEditableAgent(agent_);
  agent.params.maxSpeed = speed;
  agent.params.maxAcceleration = acceleration;
  agent.params.collisionQueryRange = slips ? 0 : radius * 8;
  if (going_ && !asked_) AskTheWay();

  const vec3 place(agent.npos[0], floor_->Owner().Position().y, agent.npos[2]);
  const vec2 way(agent.vel[0], agent.vel[2]);
  if (going_) Measure(place);
  Owner().SetPosition(place);
  shown_ = Owner().Position();
  if (glm::length(way) > 0.2f) {
    const float yaw = glm::degrees(std::atan2(way.x, way.y));
    const float turn = std::remainder(yaw - Owner().Angles().y, 360.0f);
    const float most = turning * Clock::Delta();
    Owner().SetAngles({0, Owner().Angles().y + std::clamp(turn, -most, most), 0});
  }
}

REGISTER_COMPONENT(Floor)
REGISTER_COMPONENT(Walker)

}  // namespace engine
