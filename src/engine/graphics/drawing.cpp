// The drawing of a frame: who is seen by which camera, and in what order.
#include <GLES3/gl3.h>

#include <bit>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/card.h"
#include "engine/graphics/occlusion.h"
#include "engine/graphics/overlay.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace engine {

namespace {
int quality = 1;
bool pictureKept = false;
std::shared_ptr<Target> keptPicture;  // once it is drawn

std::vector<std::function<void()>>& Overlays() {
  static std::vector<std::function<void()>> all;
  return all;
}

/// Calls for every running component of a class.
template <class T, class Visit>
void ForEachRunning(const Visit& visit) {
  detail::ForEachLive<T>([&](T& one) {
    if (one.Running()) visit(one);
    return false;
  });
}

/// What the window will show. It is drawn apart, so that it can be read back at any time, and
/// without a display.
Target& Screen() {
  static std::shared_ptr<Target> screen;
  if (!screen || screen->Width() != Window::Width() || screen->Height() != Window::Height())
    screen = Target::Create(Window::Width(), Window::Height());
  return *screen;
}
vec4 WholeScreen() { return {0, 0, Window::Width(), Window::Height()}; }

/// The six sides of what a camera sees; each points inward.
class Frustum {
 public:
  explicit Frustum(const mat4& toClip) {
    mat4 rows = glm::transpose(toClip);
    for (int i = 0; i < 3; ++i) {
      planes_[2 * i] = rows[3] + rows[i];
      planes_[2 * i + 1] = rows[3] - rows[i];
    }
  }
  bool Sees(const Bounds& bounds) const {
    vec3 half = bounds.size * 0.5f;
    return std::all_of(std::begin(planes_), std::end(planes_), [&](const vec4& plane) {
      vec3 normal(plane);
      return glm::dot(normal, bounds.center) + glm::dot(glm::abs(normal), half) + plane.w >= 0;
    });
  }

 private:
  vec4 planes_[6];
};

/// What a camera can know of: the great world, or the diorama it is in.
class World {
 public:
  explicit World(const Camera& camera) {
    ForEachRunning<Diorama>([&](const Diorama& one) { dioramas_.push_back(&one.Owner()); });
    own_ = Of(camera.Owner());
  }
  bool Has(const Component& component) const { return Of(component.Owner()) == own_; }
  bool IsDiorama() const { return own_; }

 private:
  const Object* Of(const Object& object) const {
    if (dioramas_.empty()) return nullptr;
    const Object* at = &object;
    while (at && std::find(dioramas_.begin(), dioramas_.end(), at) == dioramas_.end())
      at = at->Parent();
    return at;
  }

  std::vector<const Object*> dioramas_;
  const Object* own_ = nullptr;
};

// Drawing order.

enum Group { Solids, CutOuts, SeeThrough, OnTop };
Group GroupOf(const Material& material) {
  if (!material.depth) return OnTop;
  return static_cast<Group>(std::min(static_cast<int>(material.surface), int(SeeThrough)));
}

/// Its order in the frame: the group, the material's own order, then what saves work (surfaces of
/// the same material together, near ones first, since they hide others) or, where one shines
/// through the other, the far ones first.
std::uint64_t DrawingOrder(const DrawList::Entry& entry) {
  Group group = GroupOf(*entry.material);
  auto order = static_cast<std::uint64_t>(std::clamp(entry.material->order + 0x8000, 0, 0xFFFF));
  std::uint64_t distance = std::bit_cast<std::uint32_t>(std::max(entry.distance, 0.0f));
  std::uint64_t rest =
      group >= SeeThrough
          ? ~distance & 0xFFFFFFFF
          : (std::bit_cast<std::uintptr_t>(entry.material) >> 4 & 0x3FFFFF) << 24 | distance >> 8;
  return std::uint64_t(group) << 62 | order << 46 | rest;
}

struct Ordered {
  std::uint64_t order;
  std::uint32_t entry;
  bool operator<(const Ordered& other) const {
    return std::pair(order, entry) < std::pair(other.order, other.entry);
  }
};

// Air and light.

const Air& AirOf(const Camera& camera, const World& world) {
  static const Air usual;
  if (const Air* own = camera.Owner().Get<Air>(); own && own->Running()) return *own;
  const Air* found = nullptr;
  ForEachRunning<Air>([&](const Air& air) {
    if (found && air.order <= found->order) return;
    if (world.Has(air) && !air.Owner().Get<Camera>()) found = &air;
  });
  return found ? *found : usual;
}

/// Distances from the eyes between which things vanish.
struct Fog {
  float start = INFINITY, end = INFINITY;
  /// Only the way along the ground counts: who looks down from high up sees the land.
  bool isFlat = false;

  float Of(vec3 place, vec3 eye) const {
    if (isFlat) place.y = eye.y;
    return glm::distance(place, eye);
  }
};
Fog FogOf(const Camera& camera, const Air& air) {
  if (camera.clear != Camera::Clear::Sky) return {};
  if (camera.haze.a > 0 && camera.sight < camera.farClip) return {0, camera.sight};
  if (air.fog) return {camera.farClip * 2 / 3, camera.farClip, true};
  return {};
}

/// How far the lens reaches: through flat fog down to the ground, too.
float ClipOf(const Camera& camera, const Fog& fog) {
  constexpr float Highest = 250;  // from where one looks down
  return fog.isFlat ? std::hypot(camera.farClip, Highest) : camera.farClip;
}
mat4 ProjectionOf(const Camera& camera, const Fog& fog) {
  mat4 projection = camera.Projection();
  if (camera.orthographicSize > 0) return projection;
  const float near = camera.nearClip, far = ClipOf(camera, fog);
  projection[2][2] = (far + near) / (far - near);
  projection[3][2] = -2 * far * near / (far - near);
  return projection;
}

struct LightNearby {
  vec3 place;
  float range, distance;
  vec4 color;
};

/// The sun, and the point lights from near to far.
void CollectLights(const World& world, Card::Surroundings& now, std::vector<LightNearby>& lights) {
  lights.clear();
  ForEachRunning<Light>([&](const Light& light) {
    if (!world.Has(light)) return;
    vec4 color = vec4(light.color) * light.intensity;
    if (light.kind == Light::Kind::Sun) {
      now.toSun = vec4(-light.Owner().Forward(), 0);
      now.sunColor = color;
    } else if (light.range > 0) {
      vec3 place = light.Owner().Position();
      lights.push_back({place, light.range, glm::distance(place, vec3(now.eye)), color});
    }
  });
  std::sort(lights.begin(), lights.end(),
            [](const auto& a, const auto& b) { return a.distance < b.distance; });
  // Eyes that are used to daylight hardly notice a lamp.
  const float day = now.ambient.g + now.sunColor.g;
  for (auto& light : lights) light.color *= std::clamp((1.2f - day) * 2, 0.12f, 1.0f);
}

Card::PointLights LightsOn(const DrawList::Entry& entry, const std::vector<LightNearby>& lights) {
  Card::PointLights found;
  if (lights.empty()) return found;
  for (const auto& light : lights) {
    vec3 nearest = glm::clamp(light.place, entry.bounds.Min(), entry.bounds.Max());
    if (glm::distance(nearest, light.place) >= light.range) continue;
    found.places[found.count] = vec4(light.place, 1 / light.range);
    found.colors[found.count] = light.color;
    if (++found.count == (quality == 0 ? 2 : Shader::Lights)) break;
  }
  return found;
}

const Material& SkyOf(const Camera& camera, const Air& air) {
  static const auto usual = [] {
    auto sky = std::make_shared<Material>();
    sky->shader = "sky";
    sky->color = {0.25f, 0.55f, 0.95f, 1};
    return sky;
  }();
  return *(camera.sky ? camera.sky : air.sky ? air.sky : usual);
}

/// The depth before which there is no fog.
float DepthOfFog(const Card::Surroundings& now, const mat4& projection) {
  // It starts nearest, as counted along the view, in the picture's corners.
  float nearest = now.fog.x / glm::length(vec3(now.lens.x, now.lens.y, 1));
  vec4 there = projection * vec4(0, 0, std::max(nearest, now.lens.z), 1);
  return std::min(there.z / there.w, 1.0f);
}

Card::Surroundings SurroundingsOf(const Camera& camera, const Air& air, const Fog& fog,
                                  const mat4& projection, const mat4& toClip) {
  Card::Surroundings now;
  now.eye = vec4(camera.Owner().Position(), 1);
  now.ambient = air.ambient;
  now.fogColor = air.fogColor;
  now.skyColor = SkyOf(camera, air).color;
  now.haze = camera.haze;
  now.lens = {1 / projection[0][0], 1 / projection[1][1], camera.nearClip, ClipOf(camera, fog)};
  now.fromClip = glm::inverse(toClip);
  if (fog.end < INFINITY)
    now.fog = {fog.start, 1 / std::max(fog.end - fog.start, 0.001f), fog.isFlat ? 0 : 1, 0};
  return now;
}
}  // namespace

int Quality() { return quality; }
void SetQuality(int level) {
  quality = std::clamp(level, 0, 2);
  SetShaderValue("_SSAO", quality == 2 ? -1 : 1);
}
void SetShaderValue(const std::string& name, float value) { Card::SetGlobal(name, value); }

std::shared_ptr<Texture> ReadScreen() {
  auto picture = Screen().Read();
  // A window can't be seen through, though surfaces leave their alpha in it.
  for (Pixel& pixel : picture->Change()) pixel.a = 255;
  return picture;
}

void DrawList::Add(const Mesh& mesh, int triangleList, const Material& material,
                   const mat4& matrix) {
  Bounds bounds = mesh.GetBounds().Transformed(matrix);
  entries.push_back(
      {&mesh, triangleList, &material, matrix, bounds, glm::distance(bounds.center, eye)});
}

/// One camera's picture. Knows the renderers' marks.
struct CameraDrawing {
  Camera& camera;
  const World world{camera};
  const Air& air = AirOf(camera, world);
  const Fog fog = FogOf(camera, air);
  const mat4 projection = ProjectionOf(camera, fog);

  /// Marks what the camera sees, and lists it if there is something to draw on. From the distance
  /// `sight` on, all is hidden by fog.
  void Collect(LayerMask layers, const mat4& toClip, float sight, DrawList& list) const {
    static int pictures = 0;
    list.entries.clear();
    list.places.clear();
    list.eye = camera.Owner().Position();
    list.layers = layers;
    constexpr float Pixels = 3;  // a cut edge of this width hardly differs from a sharp one
    const float pixels = camera.PixelArea().w * projection[1][1] / 2;
    list.far = camera.orthographicSize > 0 ? INFINITY : pixels * Mesh::FineDetail / Pixels;
    list.number = ++pictures;
    Frustum frustum(toClip);
    ForEachRunning<Renderer>([&](Renderer& renderer) {
      if (!renderer.visible || !(Layer::Mask(renderer.Owner().Layer()) & layers)) return;
      Bounds bounds = renderer.WorldBounds();
      if (bounds.size == vec3(0) || !frustum.Sees(bounds)) return;
      vec3 nearest = glm::clamp(list.eye, bounds.Min(), bounds.Max());
      if (fog.Of(nearest, list.eye) > sight || !world.Has(renderer)) return;
      renderer.seenNow_ = true;
      if (Window::IsOpen()) renderer.Draw(camera, list);
    });
  }

  /// Collects what the camera sees of some layers and draws it, with something else between what is
  /// solid and what one can see through.
  template <class Between>
  void DrawLayers(LayerMask layers, const mat4& toClip, float sight,
                  const std::vector<LightNearby>& lights, const Between& between) const {
    // The sky is drawn in the midst of the others, by another instance of this function.
    static DrawList list;
    static std::vector<Ordered> ordered;
    Collect(layers, toClip, sight, list);
    if (!Window::IsOpen()) return;
    ordered.clear();
    for (const auto& entry : list.entries)
      ordered.push_back({DrawingOrder(entry), static_cast<std::uint32_t>(ordered.size())});
    std::sort(ordered.begin(), ordered.end());

    auto drawUntil = [&, next = ordered.begin()](Group end) mutable {
      for (; next != ordered.end(); ++next) {
        const auto& entry = list.entries[next->entry];
        if (GroupOf(*entry.material) >= end) break;
        Card::Draw(*entry.mesh, entry.list, *entry.material, toClip * entry.matrix, entry.matrix,
                   LightsOn(entry, lights),
                   {list.places.data() + entry.firstPlace, std::size_t(entry.places)});
      }
    };
    drawUntil(SeeThrough);
    between();
    drawUntil(static_cast<Group>(OnTop + 1));
  }

  /// What is on the layer of the sky, and the sky's own material behind it, as far as the picture
  /// lets something through.
  void DrawSky(const Card::Surroundings& now) const {
    static const Mesh cover = [] {
      // Many squares, so that a shader can mix soft colours at their corners alone.
      constexpr int Columns = 32, Rows = 18;
      Mesh mesh;
      for (int y = 0; y < Rows; ++y)
        for (int x = 0; x < Columns; ++x) {
          vec2 size(1.0f / Columns, 1.0f / Rows), uv = vec2(x, y) * size;
          vec2 low = uv * 2.0f - 1.0f, high = low + size * 2.0f;
          mesh.AddQuad({low, 0}, {low.x, high.y, 0}, {high, 0}, {high.x, low.y, 0}, uv, uv + size);
        }
      return mesh;
    }();
    // All of it is as far away as the nearest fog, and has none of its own.
    float depth = DepthOfFog(now, projection);
    Card::Surroundings clear = now;
    clear.fog = Card::Surroundings().fog;
    Card::Begin(clear);
    mat4 flat = projection, toClip(1);
    for (int i = 0; i < 4; ++i) flat[i][2] = depth * flat[i][3];
    toClip[3][2] = depth;
    Card::DrawBehind(true);
    DrawLayers(Layer::Mask(Layer::Sky), flat * camera.View(), INFINITY, {},
               [&] { Card::Draw(cover, 0, SkyOf(camera, air), toClip); });
    Card::DrawBehind(false);
    Card::Begin(now);
  }

  void Draw() const {
    static std::vector<LightNearby> lights;
    mat4 toClip = projection * camera.View();
    LayerMask layers = camera.layers & ~Layer::Mask(Layer::Sky);
    bool withSky = camera.clear == Camera::Clear::Sky;
    if (!Window::IsOpen()) return DrawLayers(layers, toClip, fog.end, lights, [] {});

    const Target& target = camera.target ? *camera.target : Screen();
    Card::DrawInto(target, camera.PixelArea());
    Card::Surroundings now = SurroundingsOf(camera, air, fog, projection, toClip);
    CollectLights(world, now, lights);
    Card::Begin(now);
    if (camera.clear != Camera::Clear::Nothing) {
      glDepthMask(true);
      Color c = withSky ? Color{0, 0, 0, 0} : camera.background;
      glClearColor(c.r, c.g, c.b, c.a);
      glClear(GL_DEPTH_BUFFER_BIT |
              (camera.clear == Camera::Clear::Depth ? 0 : GL_COLOR_BUFFER_BIT));
    }
    DrawLayers(layers, toClip, fog.end, lights, [&] {
      if (withSky) DrawSky(now);
      bool shaded = quality == 2 && Card::GetGlobal("_SSAO") < 0 && camera.orthographicSize <= 0 &&
                    !world.IsDiorama();
      if (shaded && camera.clear != Camera::Clear::Nothing) DrawOcclusion(target, Card::Area());
    });
    if (withSky && camera.target) Card::MakeOpaque();

    if (camera.drawn.Empty()) return;
    Card::Begin({});
    camera.drawn();
  }

  /// Tells the objects whose renderers came into some camera's view, or left the last one's.
  static void TellChanges() {
    static std::vector<Ref<Renderer>> changed;
    changed.clear();
    detail::ForEachLive<Renderer>([](Renderer& renderer) {
      renderer.seenNow_ |= keptPicture && renderer.seen_;  // nothing leaves a picture that stays
      if (renderer.seen_ != renderer.seenNow_) changed.push_back(renderer);
      renderer.seen_ = renderer.seenNow_;
      renderer.seenNow_ = false;
      return false;
    });
    for (const auto& renderer : changed)
      if (renderer) Tell(*renderer);
  }

  static void Tell(const Renderer& renderer) {
    const auto& components = renderer.Owner().Components();
    for (std::size_t i = 0; i < components.size(); ++i) {  // they may add others
      Component& component = *components[i];
      Guarded([&] { renderer.seen_ ? component.OnVisible() : component.OnInvisible(); },
              component.GetType().fullName.c_str());
    }
  }
};

namespace {
bool overlaying = false;

void BeginOverlay() {
  Card::DrawInto(Screen(), WholeScreen());
  Card::Begin({});
}
}  // namespace

void Camera::KeepPicture(bool kept) {
  pictureKept = kept;
  if (!kept) keptPicture = nullptr;
}

void Camera::DrawNow() {
  CameraDrawing{*this}.Draw();
  if (overlaying) BeginOverlay();  // the one that asked for this picture goes on
}

void Renderer::OnDisabled() {
  seenNow_ = false;
  if (std::exchange(seen_, false)) CameraDrawing::Tell(*this);
}

Overlay::Overlay(std::function<void()> draw) { Overlays().push_back(std::move(draw)); }

namespace {
bool CoversScreen(const Camera* camera) {
  return !camera->target && camera->clear <= Camera::Clear::Color &&
         camera->area == vec4(0, 0, 1, 1);
}

LoopStep draw(Phase::Draw, [] {
  static std::vector<Ref<Camera>> cameras;
  cameras.clear();
  ForEachRunning<Camera>([](Camera& camera) {
    auto behind = std::find_if(cameras.begin(), cameras.end(),
                               [&](const auto& other) { return other->order > camera.order; });
    cameras.insert(behind, camera);
  });
  SetShaderValue("_UnscaledTime", static_cast<float>(Clock::UnscaledTime()));
  const bool known = keptPicture && keptPicture->Width() == Window::Width() &&
                     keptPicture->Height() == Window::Height();
  if (known)
    std::erase_if(cameras, [](const auto& camera) {
      return camera->order < Camera::AboveCanvas && !camera->target;
    });
  if (Window::IsOpen()) {
    OnCard::DeleteUnowned();
    if (known)
      keptPicture->CopyTo(Screen());
    else if (std::none_of(cameras.begin(), cameras.end(), CoversScreen)) {
      Card::DrawInto(Screen(), WholeScreen());
      glClearColor(0, 0, 0, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
  }
  auto drawCameras = [next = cameras.begin()](int end) mutable {
    for (; next != cameras.end() && (!*next || (*next)->order < end); ++next)
      if (*next) Guarded([&] { (*next)->DrawNow(); }, "Camera");
  };
  drawCameras(Camera::AboveCanvas);
  if (pictureKept && !known) {
    keptPicture = Target::Create(Window::Width(), Window::Height());
    if (Window::IsOpen()) Screen().CopyTo(*keptPicture);
  }
  if (Window::IsOpen() && !Overlays().empty()) {
    BeginOverlay();
    overlaying = true;
    for (const auto& overlay : Overlays()) Guarded(overlay, "overlay");
    overlaying = false;
  }
  drawCameras(std::numeric_limits<int>::max());
  CameraDrawing::TellChanges();
});

/// Where no window takes the pictures, they would pile up in the driver.
void WaitForLastPicture() {
  static GLsync drawn = nullptr;
  static int window = 0;
  if (std::exchange(window, OnCard::window) != OnCard::window) drawn = nullptr;  // went with it
  if (drawn) glClientWaitSync(drawn, GL_SYNC_FLUSH_COMMANDS_BIT, 1'000'000'000);
  glDeleteSync(drawn);
  drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

LoopStep show(Phase::Show, [] {
  if (!Window::IsOpen()) return;
  if (!Window::IsVisible()) return WaitForLastPicture();
  Target& done = Screen();
  done.Bind();
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, done.Width(), done.Height(), 0, 0, done.Width(), done.Height(),
                    GL_COLOR_BUFFER_BIT, GL_NEAREST);
  Window::Show();
});

LoopStep reset(Phase::Reset, [] {
  SetQuality(1);
  Camera::KeepPicture(false);
});
}  // namespace

}  // namespace engine
