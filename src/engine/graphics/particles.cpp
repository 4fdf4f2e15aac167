#include "engine/graphics/particles.h"

#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "engine/graphics/billboard.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem)

namespace {

constexpr float LongestStep = 1.0f / 30;  // a longer time is simulated in several steps

float Pick(const Between<float>& ends) { return Random::Range(ends.low, ends.high); }
int Pick(const Between<int>& ends) { return Random::Range(ends.low, ends.high + 1); }
vec3 Pick(const Between<vec3>& ends) {
  return glm::mix(ends.low, ends.high, vec3(Random::Value(), Random::Value(), Random::Value()));
}

/// The value at a part (0..1) of a life, from a list that is spread evenly over it.
template <class T>
T During(const std::vector<T>& values, float part) {
  if (values.empty()) return T{1};
  float place = part * static_cast<float>(values.size() - 1);
  auto before = static_cast<std::size_t>(place);
  return Lerp(values[before], values[std::min(before + 1, values.size() - 1)],
              place - static_cast<float>(before));
}

/// Calls visit for the systems on an object and on the active ones below it.
template <class Visit>
void ForEffect(Object& top, const Visit& visit) {
  if (auto* system = top.Get<ParticleSystem>()) visit(*system);
  for (int i = 0, count = top.ChildCount(); i < count; ++i)
    if (Object& child = top.Child(i); child.ActiveSelf()) ForEffect(child, visit);
}

float Largest(vec3 v) { return std::max({v.x, v.y, v.z}); }

/// The part of its life that is over; safe for whatever the game has written.
float LifeOf(const ParticleSystem::Particle& particle) {
  return particle.age < particle.lifetime ? std::max(particle.age / particle.lifetime, 0.0f) : 1;
}

/// Leads from the space the particles live in to the world.
struct Placed {
  explicit Placed(const ParticleSystem& system) : moved(system.local) {
    if (!moved) return;
    matrix = system.Owner().Matrix();
    turn = system.Owner().Rotation();
    scale = Largest(system.Owner().Scale());
  }
  vec3 Point(vec3 point) const { return moved ? vec3(matrix * vec4(point, 1)) : point; }
  vec3 Way(vec3 way) const { return moved ? vec3(matrix * vec4(way, 0)) : way; }

  bool moved;
  mat4 matrix{1};
  quat turn = NoTurn;
  float scale = 1;
};

}  // namespace

// Steering

void ParticleSystem::Start() {
  if (!playing_) time_ = owed_ = 0;
  playing_ = true;
  paused_ = false;
}
void ParticleSystem::Play() {
  ForEffect(Owner(), [](ParticleSystem& system) { system.Start(); });
}
void ParticleSystem::Stop() {
  ForEffect(Owner(), [](ParticleSystem& system) { system.playing_ = system.paused_ = false; });
}
void ParticleSystem::Pause() {
  ForEffect(Owner(), [](ParticleSystem& system) { system.paused_ = true; });
}
void ParticleSystem::Clear() {
  ForEffect(Owner(), [](ParticleSystem& system) { system.particles_.clear(); });
}
void ParticleSystem::Restart() {
  Stop();
  Clear();
  Play();
}
void ParticleSystem::Emit(int count) {
  for (int i = 0; i < count; ++i) Add(0);
}
void ParticleSystem::Advance(float seconds) {
  ForEffect(Owner(), [&](ParticleSystem& system) { system.Simulate(seconds); });
}
void ParticleSystem::PlayDetached() {
  Owner().SetParent(nullptr);
  ForEffect(Owner(), [](ParticleSystem& system) { system.looping = false; });
  leaves_ = true;
  Stop();
  Play();
}
bool ParticleSystem::Stopped() const {
  bool stopped = true;
  ForEffect(Owner(), [&](const ParticleSystem& system) {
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
  if (leaves_ && Stopped()) Destroy(&Owner());
}

// Simulation

void ParticleSystem::Simulate(float seconds) {
  if (!playing_ && particles_.empty()) return;
  pull_ = local ? glm::inverse(Owner().Rotation()) * Up * -gravity
                : Up * -gravity * Largest(Owner().Scale());
  while (seconds > 0 && (playing_ || !particles_.empty())) {
    float step = std::min(seconds, LongestStep);
    seconds -= step;
    for (Particle& particle : particles_) Move(particle, step);

    while (playing_ && step > 0) {
      float at = time_ - startDelay, end = at < 0 ? 0 : std::max(duration, 0.001f);
      bool reached = step >= end - at;
      float part = reached ? end - at : step;
      step -= part;
      if (at >= 0) EmitDuring(at, at + part, step);
      time_ = reached && at < 0 ? startDelay : time_ + part;
      if (!reached || at < 0) continue;
      time_ = startDelay;
      playing_ = looping;
    }
    std::erase_if(particles_, [](const Particle& p) { return p.age >= p.lifetime; });
  }
  if (std::exchange(met_, false)) collided();
}

void ParticleSystem::EmitDuring(float from, float to, float secondsSince) {
  if (!emitting) return;
  for (const Burst& burst : bursts)
    if (from <= burst.time && burst.time < to)
      for (int left = Pick(burst.count); left > 0; --left) Add(to - burst.time + secondsSince);
  owed_ += std::max(rate, 0.0f) * (to - from);
  while (owed_ >= 1) {
    owed_ -= 1;
    Add(owed_ / rate + secondsSince);
  }
}

void ParticleSystem::Add(float age) {
  if (static_cast<int>(particles_.size()) >= maximum) return;
  Particle particle;
  vec3 way = Up;
  switch (shape) {
    case Shape::Point:
      break;
    case Shape::Sphere:
      particle.position = Random::InsideUnitSphere();
      way = Normalized(particle.position);
      break;
    case Shape::Cone: {
      vec2 spread = Random::InsideUnitCircle();
      float tilt = glm::radians(angle) * glm::length(spread);
      particle.position = vec3(spread.x, 0, spread.y);
      way = Normalized(particle.position) * std::sin(tilt) + Up * std::cos(tilt);
      break;
    }
    case Shape::Circle: {
      vec2 spread = Random::InsideUnitCircle();
      particle.position = vec3(spread.x, 0, spread.y);
      way = Normalized(particle.position);
      break;
    }
    case Shape::Box:
      particle.position = vec3(Random::Value(), Random::Value(), Random::Value()) - 0.5f;
      break;
  }
  particle.position *= shape == Shape::Box ? box : vec3(radius);
  quat turn = FromTo(Up, direction);
  if (shape != Shape::Box) particle.position = turn * particle.position;
  particle.velocity = turn * way * Pick(speed);
  particle.rotation = Pick(rotation);
  particle.spin = Pick(spin);
  particle.size = Pick(size);
  particle.color = Lerp(color.low, color.high, Random::Value());
  particle.lifetime = Pick(lifetime);
  if (!meshes.empty()) particle.mesh = Random::Range(0, static_cast<int>(meshes.size()));
  if (!local) {
    const mat4& toWorld = Owner().Matrix();
    particle.position = vec3(toWorld * vec4(particle.position, 1));
    particle.velocity = vec3(toWorld * vec4(particle.velocity, 0));
    particle.size *= Largest(Owner().Scale());
    if (!facesCamera || !meshes.empty())
      particle.rotation = ToEuler(Owner().Rotation() * FromEuler(particle.rotation));
  }
  Move(particle, age);
  particles_.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) {
  particle.age += seconds;
  particle.rotation += particle.spin * seconds;
  particle.velocity += pull_ * seconds;
  particle.velocity *= std::max(0.0f, 1 - drag * seconds);
  vec3 next = particle.position + particle.velocity * seconds;
  if (collidesWith) {
    vec3 from = local ? Owner().ToWorld(particle.position) : particle.position;
    vec3 way = (local ? Owner().ToWorld(next) : next) - from;
    Physics::Filter among{collidesWith, Triggers::Ignored};
    float length = glm::length(way);
    if (auto hit = length > 0 ? Physics::Ray(from, way, length, among) : std::nullopt) {
      constexpr float Gap = 0.01f;  // rays don't see what they start inside
      vec3 normal = local ? glm::inverse(Owner().Rotation()) * hit->normal : hit->normal;
      next = hit->point + hit->normal * Gap;
      if (local) next = Owner().ToLocal(next);
      float into = std::min(0.0f, glm::dot(particle.velocity, normal));
      particle.velocity -= normal * into * (1 + bounce);
      met_ = true;
    }
  }
  particle.position = next;
}

// Drawing

Bounds ParticleSystem::WorldBounds() const {
  if (particles_.empty()) return {};
  float largest = 0.71f;  // half a picture's diagonal
  for (const auto& mesh : meshes)
    if (mesh) {
      const Bounds& bounds = mesh->GetBounds();
      largest = std::max(largest, glm::length(glm::abs(bounds.center) + bounds.size * 0.5f));
    }
  if (!sizeOverLife.empty()) largest *= std::ranges::max(sizeOverLife);
  Placed placed(*this);
  vec3 low(std::numeric_limits<float>::max()), high = -low;
  for (const Particle& particle : particles_) {
    float reach = particle.size * largest + glm::length(particle.velocity) * stretch;
    vec3 center = placed.Point(particle.position);
    low = glm::min(low, center - reach * placed.scale);
    high = glm::max(high, center + reach * placed.scale);
  }
  return Bounds::Between(low, high);
}

void ParticleSystem::Draw(const Camera& camera, DrawList& list) {
  if (particles_.empty()) return;
  if (meshes.empty())
    DrawPictures(camera);
  else
    DrawMeshes();
  mesh_.Changed();
  for (std::size_t i = 0; i < mesh_.triangles.size(); ++i)
    list.Add(mesh_, static_cast<int>(i), MaterialOf(*this, i), mat4(1));
}

void ParticleSystem::DrawPictures(const Camera& camera) {
  Viewer viewer(camera);
  Placed placed(*this);
  SetQuadCount(mesh_, particles_.size());
  Vertex* corner = mesh_.vertices.data();
  for (const Particle& particle : particles_) {
    float life = LifeOf(particle);
    vec3 center = placed.Point(particle.position), right, up;
    float half = particle.size * During(sizeOverLife, life) * placed.scale / 2, length = half;
    if (stretch > 0) {
      vec3 flight = placed.Way(particle.velocity);
      up = flight == vec3(0) ? viewer.up : Normalized(flight);
      right = Normalized(glm::cross(viewer.ToEye(center), up));
      length += glm::length(flight) * stretch / 2;
    } else if (facesCamera) {
      float turn = glm::radians(particle.rotation.z), cosine = std::cos(turn),
            sine = std::sin(turn);
      right = viewer.right * cosine + viewer.up * sine;
      up = viewer.up * cosine - viewer.right * sine;
    } else {
      quat turn = placed.turn * FromEuler(particle.rotation);
      right = turn * Right;
      up = turn * Up;
    }
    vec3 normal = glm::cross(up, right);
    right *= half;
    up *= length;
    Color tint = particle.color * During(colorOverLife, life);
    *corner++ = {center - right - up, normal, {0, 0}, {}, tint};
    *corner++ = {center - right + up, normal, {0, 1}, {}, tint};
    *corner++ = {center + right + up, normal, {1, 1}, {}, tint};
    *corner++ = {center + right - up, normal, {1, 0}, {}, tint};
  }
}

void ParticleSystem::DrawMeshes() {
  Placed placed(*this);
  mesh_.vertices.clear();
  for (auto& list : mesh_.triangles) list.clear();
  for (const Particle& particle : particles_) {
    const Mesh* mesh = meshes[particle.mesh % meshes.size()].get();
    if (!mesh) continue;
    float life = LifeOf(particle);
    float size = particle.size * During(sizeOverLife, life) * placed.scale;
    vec3 center = placed.Point(particle.position);
    glm::mat3 turn(placed.turn * FromEuler(particle.rotation));
    Color tint = particle.color * During(colorOverLife, life);

    auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
    for (Vertex vertex : mesh->vertices) {
      vertex.position = center + turn * vertex.position * size;
      vertex.normal = turn * vertex.normal;
      vertex.color = Color(vertex.color) * tint;
      mesh_.vertices.push_back(vertex);
    }
    if (mesh_.triangles.size() < mesh->triangles.size())
      mesh_.triangles.resize(mesh->triangles.size());
    for (std::size_t i = 0; i < mesh->triangles.size(); ++i)
      for (std::uint32_t corner : mesh->triangles[i]) mesh_.triangles[i].push_back(first + corner);
  }
}

}  // namespace engine
