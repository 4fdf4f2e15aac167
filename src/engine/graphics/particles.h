// Particle effects: dust, sparks, hearts.
//
//   <ParticleSystem materials="effects/look/heart" rate="4" lifetime="1, 1.4" speed="0.6"
//                   size="0.2, 0.3" colorOverLife="#FFFFFF, #FFFFFF00">
//     <bursts time="0" count="3, 5"/>
//   </ParticleSystem>
//
// A value with two ends ("1, 1.4") is drawn at random for each particle. Systems on child objects
// form one effect with this one: calls such as Play reach them, too.
#pragma once

#include <span>

#include "engine/core/event.h"
#include "engine/graphics/renderer.h"

namespace engine {

/// A range with both ends included. It is written as "low, high", or as one value for both.
template <class T>
struct Between {
  T low{}, high = low;

  Between() = default;
  Between(T both) : low(both), high(both) {}
  Between(T low, T high) : low(low), high(high) {}
};

class ParticleSystem : public Renderer {
 public:
  // Timing
  float duration = 5;  // seconds of emission; if looping, the length of one cycle
  bool looping = true;
  float startDelay = 0;  // seconds from Play to the first emission
  bool playOnCreate = true;
  bool unscaledTime = false;  // if true, the particles ignore the time scale and run in a pause

  // Emission
  bool emitting = true;  // false: neither the rate nor the bursts emit
  float rate = 10;       // particles emitted each second
  struct Burst {
    float time = 0;  // when the burst fires, in seconds after each emission cycle starts
    Between<int> count = 10;
    DESCRIBE(Burst, void, time, count)
  };
  std::vector<Burst> bursts;
  int maximum = 1000;  // the most particles that are alive at once

  // The emitter's shape. The direction is in the object's space. Box and point emit along it, a
  // cone up to `angle` degrees away from it, a sphere outward, and a circle outward across it.
  enum class Shape { Point, Sphere, Cone, Box, Circle } shape = Shape::Cone;
  vec3 direction = Up;
  float angle = 25;
  float radius = 0;
  vec3 box{1};
  bool local = false;  // true: particles move along with the object; false: they stay behind

  // A particle's initial values. The object's scale enlarges the whole effect.
  Between<float> lifetime = 1;  // each particle's life, in seconds
  Between<float> speed = 1;     // the initial speed, in units a second
  Between<float> size = 0.2f;   // a quad's width in units, or a mesh's scale
  Between<vec3> rotation;       // the initial Euler angles, in degrees
  Between<vec3> spin;           // the turn about each axis, in degrees a second
  Between<Color> color;

  // Changes during a particle's life. The lists are spread evenly over it.
  float gravity = 0;  // downward acceleration in units per second squared; negative is upward
  float drag = 0;     // slows the particles: speed falls by a factor of about e^-drag each second
  std::vector<Color> colorOverLife;
  std::vector<float> sizeOverLife;
  LayerMask collidesWith = 0;  // layers whose colliders the particles bounce off; 0 for none
  float bounce = 0.5f;         // the fraction of the speed into a surface that a bounce gives back

  // If there are any meshes, each particle is a random one of them instead of a textured quad.
  std::vector<std::shared_ptr<Mesh>> meshes;
  bool facesCamera = true;  // true: quads are billboards, rotated about z only
  float stretch = 0;        // stretches a quad along its velocity, by this many seconds of flight

  DESCRIBE(ParticleSystem, Renderer, duration, looping, startDelay, playOnCreate, unscaledTime,
           emitting, rate, bursts, maximum, shape, direction, angle, radius, box, local, lifetime,
           speed, size, rotation, spin, color, gravity, drag, colorOverLife, sizeOverLife,
           collidesWith, bounce, meshes, facesCamera, stretch)

  /// Starts the emission of this system and those below it, or resumes them after Pause. A system
  /// that is playing isn't restarted.
  void Play();
  /// Ends the emission. Living particles go on.
  void Stop();
  void Pause();
  /// Removes all living particles.
  void Clear();
  void Restart();
  /// Adds `count` particles to this system alone, up to `maximum`, whether it plays or not.
  void Emit(int count);
  /// Simulates `seconds` at once, also while the effect or the game is paused.
  void Advance(float seconds);
  /// Detaches the object from its parent, plays one round, and destroys the object when no particle
  /// is left.
  void PlayDetached();

  /// True from Play until the emission ends, unless the effect is paused.
  bool IsPlaying() const { return playing_ && !paused_; }
  /// True if neither this system nor any below it is playing or has a living particle.
  bool Stopped() const;

  struct Particle {
    /// Position and velocity: in world space, or in the emitter's space if ParticleSystem::local is
    /// set.
    vec3 position{0}, velocity{0};
    vec3 rotation{0}, spin{0};
    float size = 1;
    Color color;
    float age = 0, lifetime = 1;  // in seconds; the particle is gone when `age` reaches `lifetime`
    int mesh = 0;
  };
  /// The living particles, the oldest first. The caller may change them.
  std::span<Particle> Particles() { return particles_; }
  /// Raised in a frame in which particles of this system hit a collider.
  Event<> collided;

  Bounds WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  void Start();
  void Simulate(float seconds);
  void EmitDuring(float from, float to, float secondsSince);
  void Add(float age);
  void Move(Particle& particle, float seconds);
  void BuildQuads(const Camera& camera);
  void BuildMeshes(const DrawList& view);

  std::vector<Particle> particles_;
  bool playing_ = false, paused_ = false, destroysOwner_ = false;
  bool hitCollider_ = false;  // true if a particle hit a collider in this frame
  float time_ = 0;            // seconds since this emission cycle began, the start delay included
  float unemitted_ = 0;       // the fraction of a particle left to emit in the next frame
  vec3 acceleration_{0};      // gravity, in the space of the particles
  Mesh mesh_;
};
DESCRIBE_ENUM_IN(ParticleSystem, Shape, Point, Sphere, Cone, Box, Circle)

template <class T>
struct Value<Between<T>> {
  static bool Read(std::string_view text, Between<T>& out, ReadContext& from) {
    auto ends = SplitList(text);
    if (ends.empty() || ends.size() > 2) return false;
    return Value<T>::Read(ends.front(), out.low, from) &&
           Value<T>::Read(ends.back(), out.high, from);
  }
  static std::string Print(const Between<T>& value) {
    return Value<T>::Print(value.low) + ", " + Value<T>::Print(value.high);
  }
};

}  // namespace engine
