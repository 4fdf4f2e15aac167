/*
 * Simulates particles on the CPU and rebuilds one mesh from them for each draw. OnLateFrame calls
 * Simulate, which moves the living particles, emits new ones for the time that passed and drops
 * the expired; Draw then writes them into mesh_ as quads or as copies of `meshes`. Particles are
 * kept in the owner's space if `local` is set and in world space otherwise, so each step that
 * meets the world converts them or not. Stopping ends only the emission, while pausing freezes
 * everything.
 */
#include "engine/graphics/particles.h"

#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/graphics/billboard.h"
#include "engine/graphics/figure.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem)

namespace {

/// Particles move in steps of at most this many seconds. A longer frame is simulated in several
/// steps.
constexpr float MaxStep = 1.0f / 30;

float Pick(const Between<float>& ends) { return Random::Range(ends.low, ends.high); }
int Pick(const Between<int>& ends) { return Random::Range(ends.low, ends.high + 1); }
// Each axis is picked separately, so the result can lie anywhere in the box between the two ends.
vec3 Pick(const Between<vec3>& ends) {
  return glm::mix(ends.low, ends.high, vec3(Random::Value(), Random::Value(), Random::Value()));
}

/// Interpolates in a list of values that is spread evenly over a particle's life. `life` is 0..1.
template <class T>
T ValueAt(const std::vector<T>& values, float life) {
  // Without values the result is T{1}, a factor. With three values, a life of 0.75 is position
  // 1.5, halfway between the second and the third.
  if (values.empty()) return T{1};
  float position = life * static_cast<float>(values.size() - 1);
  auto before = static_cast<std::size_t>(position);
  return Lerp(values[before], values[std::min(before + 1, values.size() - 1)],
              position - static_cast<float>(before));
}

/// Calls `visit` for the particle systems on an object and on its active descendants.
template <class Visit>
void ForEachSystem(Object& top, const Visit& visit) {
  // The top object counts even if it is inactive itself; an inactive child is skipped with
  // everything below it.
  if (auto* system = top.Get<ParticleSystem>()) visit(*system);
  for (int i = 0, count = top.ChildCount(); i < count; ++i)
    if (Object& child = top.Child(i); child.ActiveSelf()) ForEachSystem(child, visit);
}

float Largest(vec3 v) { return std::max({v.x, v.y, v.z}); }

/// The fraction of its lifetime that a particle has lived. It is limited to 0..1, because other
/// code may set any age.
float LifeOf(const ParticleSystem::Particle& particle) {
  // A lifetime of 0 takes the second branch, so nothing is divided by 0.
  return particle.age < particle.lifetime ? std::max(particle.age / particle.lifetime, 0.0f) : 1;
}

/// Transforms from the space of the particles to world space.
struct ToWorld {
  // Particles that aren't local already are in world space, so the defaults, which change nothing,
  // stay.
  explicit ToWorld(const ParticleSystem& system) : local(system.local) {
    if (!local) return;
    matrix = system.Owner().Matrix();
    turn = system.Owner().Rotation();
    scale = Largest(system.Owner().Scale());
  }
  vec3 Point(vec3 point) const { return local ? vec3(matrix * vec4(point, 1)) : point; }
  vec3 Direction(vec3 direction) const {
    return local ? vec3(matrix * vec4(direction, 0)) : direction;
  }

  bool local;
  mat4 matrix{1};
  quat turn = NoTurn;
  float scale = 1;
};

}  // namespace

// Control

void ParticleSystem::Start() {
  // A system that still plays keeps its place in the cycle, and only a stopped one begins again
  // with its start delay. Either way a pause ends.
  if (!playing_) time_ = unemitted_ = 0;
  playing_ = true;
  paused_ = false;
}
void ParticleSystem::Play() {
  ForEachSystem(Owner(), [](ParticleSystem& system) { system.Start(); });
}
void ParticleSystem::Stop() {
  ForEachSystem(Owner(), [](ParticleSystem& system) { system.playing_ = system.paused_ = false; });
}
void ParticleSystem::Pause() {
  ForEachSystem(Owner(), [](ParticleSystem& system) { system.paused_ = true; });
}
void ParticleSystem::Clear() {
  ForEachSystem(Owner(), [](ParticleSystem& system) { system.particles_.clear(); });
}
void ParticleSystem::Restart() {
  // Stop has to come first, because Start resets the clock only if the system isn't playing.
  Stop();
  Clear();
  Play();
}
void ParticleSystem::Emit(int count) {
  for (int i = 0; i < count; ++i) Add(0);
}
void ParticleSystem::Advance(float seconds) {
  ForEachSystem(Owner(), [&](ParticleSystem& system) { system.Simulate(seconds); });
}
void ParticleSystem::PlayDetached() {
  Owner().SetParent(nullptr);
  ForEachSystem(Owner(), [](ParticleSystem& system) { system.looping = false; });
  // OnLateFrame destroys the object once all its systems have ended, which needs looping to be
  // off. Stop and Play begin the cycle anew but keep the living particles.
  destroysOwner_ = true;
  Stop();
  Play();
}
bool ParticleSystem::Stopped() const {
  bool stopped = true;
  ForEachSystem(Owner(), [&](const ParticleSystem& system) {
    // A paused system still counts as playing, so it holds up the end of a detached object.
    stopped &= !system.playing_ && system.particles_.empty();
  });
  return stopped;
}

void ParticleSystem::OnEnabled() {
  if (playOnCreate) Start();
}
void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  playing_ = paused_ = false;
  particles_.clear();
}
void ParticleSystem::OnLateFrame() {
  if (!paused_) Simulate(unscaledTime ? Clock::UnscaledDelta() : Clock::Delta());
  if (destroysOwner_ && Stopped()) Destroy(&Owner());
}

// Simulation

void ParticleSystem::Simulate(float seconds) {
  if (!playing_ && particles_.empty()) return;
  // Local particles need gravity in the owner's space, so world down is turned back by the owner's
  // rotation. For the others it grows with the owner's scale, as their speed and size do.
  acceleration_ = local ? glm::inverse(Owner().Rotation()) * Up * -gravity
                        : Up * -gravity * Largest(Owner().Scale());
  while (seconds > 0 && (playing_ || !particles_.empty())) {
    // A frame of 0.05 seconds takes one step of 1/30 and one of 1/60.
    float step = std::min(seconds, MaxStep);
    seconds -= step;
    // Older particles move before new ones are emitted, since Add already moves a new particle by
    // its own age.
    for (Particle& particle : particles_) Move(particle, step);

    // Splits the step where the start delay or a cycle ends. At 0.98 of a looping cycle of 1
    // second, a step of 0.03 emits for 0.02 in this cycle and 0.01 in the next. The least duration
    // of 0.001 makes sure that the loop gets on.
    while (playing_ && step > 0) {
      float at = time_ - startDelay, end = at < 0 ? 0 : std::max(duration, 0.001f);
      bool reached = step >= end - at;
      float passed = reached ? end - at : step;
      step -= passed;
      if (at >= 0) EmitDuring(at, at + passed, step);
      // At the end of the delay the time is set exactly, so that rounding can't leave it slightly
      // before the start.
      time_ = reached && at < 0 ? startDelay : time_ + passed;
      if (!reached || at < 0) continue;
      // Later cycles begin after the delay, which is thus waited for only once.
      time_ = startDelay;
      playing_ = looping;
    }
    std::erase_if(particles_, [](const Particle& p) { return p.age >= p.lifetime; });
  }
  // Raised at most once per call, however many particles hit, and after the loops, so that a
  // handler may change the particles.
  if (std::exchange(hitCollider_, false)) collided();
}

void ParticleSystem::EmitDuring(float from, float to, float secondsSince) {
  if (!emitting) return;
  // The start of the interval counts and its end doesn't, so a burst on the border between two
  // steps fires once. Its particles are aged by the time since the burst.
  for (const Burst& burst : bursts)
    if (from <= burst.time && burst.time < to)
      for (int left = Pick(burst.count); left > 0; --left) Add(to - burst.time + secondsSince);
  // The fraction is carried over: a rate of 20 gives about 0.67 particles in a step of 1/30, so
  // some steps emit none.
  unemitted_ += std::max(rate, 0.0f) * (to - from);
  while (unemitted_ >= 1) {
    unemitted_ -= 1;
    // The remainder tells how long ago the particle was due: at a rate of 100, a remainder of 1.5
    // is 0.015 seconds. The rate isn't 0 here, because less than 1 was left over before and a rate
    // of 0 adds nothing.
    Add(unemitted_ / rate + secondsSince);
  }
}

void ParticleSystem::Add(float age) {
  // At the maximum, new particles are dropped, not put off.
  if (static_cast<int>(particles_.size()) >= maximum) return;
  Particle particle;
  vec3 flight = Up;  // the initial direction, before it is turned towards `direction`
  switch (shape) {
    case Shape::Point:
      break;
    case Shape::Sphere:
      particle.position = Random::InsideUnitSphere();
      flight = Normalized(particle.position);
      break;
    case Shape::Cone: {
      vec2 spread = Random::InsideUnitCircle();
      // The tilt grows from 0 in the middle of the base to the full angle at its rim, so the paths
      // fan out without crossing.
      float tilt = glm::radians(angle) * glm::length(spread);
      particle.position = vec3(spread.x, 0, spread.y);
      flight = Normalized(particle.position) * std::sin(tilt) + Up * std::cos(tilt);
      break;
    }
    case Shape::Circle: {
      vec2 spread = Random::InsideUnitCircle();
      particle.position = vec3(spread.x, 0, spread.y);
      flight = Normalized(particle.position);
      break;
    }
    case Shape::Box:
      particle.position = vec3(Random::Value(), Random::Value(), Random::Value()) - 0.5f;
      break;
  }
  particle.position *= shape == Shape::Box ? box : vec3(radius);
  quat turn = FromTo(Up, direction);
  // A box keeps its own axes, and only the flight of its particles follows `direction`.
  if (shape != Shape::Box) particle.position = turn * particle.position;
  particle.velocity = turn * flight * Pick(speed);
  particle.rotation = Pick(rotation);
  particle.spin = Pick(spin);
  particle.size = Pick(size);
  particle.color = Lerp(color.low, color.high, Random::Value());
  particle.lifetime = Pick(lifetime);
  if (!meshes.empty()) particle.mesh = Random::Range(0, static_cast<int>(meshes.size()));
  // Converted once at birth, so that these particles stay behind when the owner moves on.
  if (!local) {
    const mat4& toWorld = Owner().Matrix();
    particle.position = vec3(toWorld * vec4(particle.position, 1));
    // The 0 leaves out the owner's position, which must not add to a velocity.
    particle.velocity = vec3(toWorld * vec4(particle.velocity, 0));
    particle.size *= Largest(Owner().Scale());
    if (!facesCamera || !meshes.empty())
      particle.rotation = ToEuler(Owner().Rotation() * FromEuler(particle.rotation));
  }
  // Catches up on the time since the particle was due. Without this, all particles of a step would
  // start in one clump.
  Move(particle, age);
  particles_.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) {
  particle.age += seconds;
  particle.rotation += particle.spin * seconds;
  particle.velocity += acceleration_ * seconds;
  // The limit of 0 keeps strong drag from reversing the flight: a drag of 40 over 1/30 of a second
  // would give a factor of -0.33.
  particle.velocity *= std::max(0.0f, 1 - drag * seconds);
  vec3 next = particle.position + particle.velocity * seconds;
  if (collidesWith) {
    // Physics works in world space, so a local particle's path is converted for the ray, and the
    // hit is converted back.
    vec3 from = local ? Owner().ToWorld(particle.position) : particle.position;
    vec3 motion = (local ? Owner().ToWorld(next) : next) - from;
    Physics::Filter filter{collidesWith, Triggers::Ignored};
    float length = glm::length(motion);
    if (auto hit = length > 0 ? Physics::Ray(from, motion, length, filter) : std::nullopt) {
      // A particle that hits a collider stays this many units away from it. Inside the collider it
      // would fall through, because a ray misses what it starts in.
      constexpr float Gap = 0.01f;
      vec3 normal = local ? glm::inverse(Owner().Rotation()) * hit->normal : hit->normal;
      next = hit->point + hit->normal * Gap;
      if (local) next = Owner().ToLocal(next);
      // This is negative when the particle flies into the surface and 0 when it already leaves. A
      // velocity of 1 -4 0 on level ground with a bounce of 0.5 becomes 1 2 0; with a bounce of 0
      // it slides along.
      float into = std::min(0.0f, glm::dot(particle.velocity, normal));
      particle.velocity -= normal * into * (1 + bounce);
      hitCollider_ = true;
    }
  }
  particle.position = next;
}

// Drawing

Bounds ParticleSystem::WorldBounds() const {
  if (particles_.empty()) return {};
  float maxRadius = 0.71f;  // half the diagonal of a quad of the size 1
  for (const auto& mesh : meshes)
    if (mesh) {
      const Bounds& bounds = mesh->GetBounds();
      // Particles turn about their mesh's origin, so the radius is measured from there and
      // includes an off-centre mesh's offset.
      maxRadius = std::max(maxRadius, glm::length(glm::abs(bounds.center) + bounds.size * 0.5f));
    }
  if (!sizeOverLife.empty()) maxRadius *= std::ranges::max(sizeOverLife);
  ToWorld toWorld(*this);
  vec3 low(std::numeric_limits<float>::max()), high = -low;
  for (const Particle& particle : particles_) {
    // A quad grows by only half of the stretch at each end, so this is on the large side.
    float radius = particle.size * maxRadius + glm::length(particle.velocity) * stretch;
    vec3 center = toWorld.Point(particle.position);
    low = glm::min(low, center - radius * toWorld.scale);
    high = glm::max(high, center + radius * toWorld.scale);
  }
  return Bounds::Between(low, high);
}

void ParticleSystem::Draw(const Camera& camera, DrawList& list) {
  if (particles_.empty()) return;
  if (meshes.empty())
    BuildQuads(camera);
  else
    BuildMeshes(list);
  // Both builders write world positions, hence the identity matrix. Changed must follow them, or
  // the GPU would keep the previous particles.
  mesh_.Changed();
  for (std::size_t i = 0; i < mesh_.triangles.size(); ++i)
    list.Add(mesh_, static_cast<int>(i), MaterialOf(*this, i), mat4(1));
}

void ParticleSystem::BuildQuads(const Camera& camera) {
  Viewer viewer(camera);
  ToWorld toWorld(*this);
  SetQuadCount(mesh_, particles_.size());
  // Four vertices are written through this pointer for each particle, so the quad count must match
  // the number of particles.
  Vertex* corner = mesh_.vertices.data();
  for (const Particle& particle : particles_) {
    float life = LifeOf(particle);
    vec3 center = toWorld.Point(particle.position), right, up;
    float half = particle.size * ValueAt(sizeOverLife, life) * toWorld.scale / 2, length = half;
    if (stretch > 0) {
      vec3 flight = toWorld.Direction(particle.velocity);
      up = flight == vec3(0) ? viewer.up : Normalized(flight);
      // Square to both the flight and the line to the eye, so a stretched quad turns about its
      // path to show its broad side.
      right = Normalized(glm::cross(viewer.ToEye(center), up));
      length += glm::length(flight) * stretch / 2;
    } else if (facesCamera) {
      float turn = glm::radians(particle.rotation.z), cosine = std::cos(turn),
            sine = std::sin(turn);
      // Turns the viewer's axes within the picture plane: at 90 degrees `right` becomes the
      // viewer's up and `up` the viewer's left.
      right = viewer.right * cosine + viewer.up * sine;
      up = viewer.up * cosine - viewer.right * sine;
    } else {
      quat turn = toWorld.turn * FromEuler(particle.rotation);
      right = turn * Right;
      up = turn * Up;
    }
    // Matches the order of the corners below, which are visible from the side that `up` x `right`
    // points to.
    vec3 normal = glm::cross(up, right);
    right *= half;
    up *= length;
    Color tint = particle.color * ValueAt(colorOverLife, life);
    *corner++ = {center - right - up, normal, {0, 0}, {}, tint};
    *corner++ = {center - right + up, normal, {0, 1}, {}, tint};
    *corner++ = {center + right + up, normal, {1, 1}, {}, tint};
    *corner++ = {center + right - up, normal, {1, 0}, {}, tint};
  }
}

void ParticleSystem::BuildMeshes(const DrawList& view) {
  ToWorld toWorld(*this);
  mesh_.vertices.clear();
  // The lists are emptied but not removed, so their memory is reused in the next frame.
  for (auto& list : mesh_.triangles) list.clear();
  for (const Particle& particle : particles_) {
    // The remainder keeps the index valid if `meshes` has become shorter since the particle was
    // added.
    const auto& fullMesh = meshes[particle.mesh % meshes.size()];
    if (!fullMesh) continue;
    float life = LifeOf(particle);
    float size = particle.size * ValueAt(sizeOverLife, life) * toWorld.scale;
    vec3 center = toWorld.Point(particle.position);
    const auto& mesh = VersionAt(glm::distance(center, view.eye), fullMesh, view);
    glm::mat3 turn(toWorld.turn * FromEuler(particle.rotation));
    Color tint = particle.color * ValueAt(colorOverLife, life);

    auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
    for (Vertex vertex : mesh->vertices) {
      vertex.position = center + turn * vertex.position * size;
      vertex.normal = turn * vertex.normal;
      vertex.color = Color(vertex.color) * tint;
      mesh_.vertices.push_back(vertex);
    }
    if (mesh_.triangles.size() < mesh->triangles.size())
      mesh_.triangles.resize(mesh->triangles.size());
    // List i of each copy goes into list i, so that it gets the same material. The indices shift
    // by the vertices already there: corner 2 of a copy that starts at 24 becomes 26.
    for (std::size_t i = 0; i < mesh->triangles.size(); ++i)
      for (std::uint32_t corner : mesh->triangles[i]) mesh_.triangles[i].push_back(first + corner);
  }
}

}  // namespace engine
