// Draws a frame: finds what each camera sees, and draws it in order.
#include <GLES3/gl3.h>

#include <bit>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/hidden.h"
#include "engine/graphics/occlusion.h"
#include "engine/graphics/overlay.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace engine {

namespace {
int quality = 1;
/// True while the cameras' last picture is shown again in each frame, instead of drawing a new one.
bool keepsPicture = false;
std::shared_ptr<Target> keptPicture;  // the picture that is shown meanwhile; null until it is drawn

std::vector<std::function<void()>>& Overlays() {
  static std::vector<std::function<void()>> all;
  return all;
}

/// Calls `visit` for every running component of a class.
template <class T, class Visit>
void ForEachRunning(const Visit& visit) {
  detail::ForEachLive<T>([&](T& component) {
    if (component.Running()) visit(component);
    return false;
  });
}

/// The render target of the window's picture. It is separate from the window, so that it can be
/// read back at any time, also without a display.
Target& Screen() {
  static std::shared_ptr<Target> screen;
  if (!screen || screen->Width() != Window::Width() || screen->Height() != Window::Height())
    screen = Target::Create(Window::Width(), Window::Height());
  return *screen;
}
vec4 WholeScreen() { return {0, 0, Window::Width(), Window::Height()}; }

/// The six planes around what a camera sees. Their normals point inward.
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

/// Tells which objects a camera can see: those in its own diorama, or else those outside of all
/// dioramas.
class DioramaFilter {
 public:
  explicit DioramaFilter(const Camera& camera) {
    ForEachRunning<Diorama>([&](const Diorama& diorama) { dioramas_.push_back(&diorama.Owner()); });
    own_ = DioramaOf(camera.Owner());
  }
  bool Has(const Component& component) const { return DioramaOf(component.Owner()) == own_; }
  bool InDiorama() const { return own_; }

 private:
  const Object* DioramaOf(const Object& object) const {
    if (dioramas_.empty()) return nullptr;
    const Object* ancestor = &object;
    while (ancestor && std::find(dioramas_.begin(), dioramas_.end(), ancestor) == dioramas_.end())
      ancestor = ancestor->Parent();
    return ancestor;
  }

  std::vector<const Object*> dioramas_;
  const Object* own_ = nullptr;  // the camera's diorama, or null
};

// Drawing order

enum Group { Solids, CutOuts, Transparent, OnTop };
Group GroupOf(const Material& material) {
  if (!material.depth) return OnTop;
  return static_cast<Group>(std::min(static_cast<int>(material.surface), int(Transparent)));
}

/// Returns the key that surfaces are sorted by: their group, then the order of their material.
/// Within that, transparent surfaces go from far to near. Others are sorted by material, which
/// saves state changes, and then from near to far, because near surfaces hide others.
std::uint64_t SortKey(const DrawList::Entry& entry) {
  Group group = GroupOf(*entry.material);
  auto order = static_cast<std::uint64_t>(std::clamp(entry.material->order + 0x8000, 0, 0xFFFF));
  std::uint64_t distance = std::bit_cast<std::uint32_t>(std::max(entry.distance, 0.0f));
  std::uint64_t rest =
      group >= Transparent
          ? ~distance & 0xFFFFFFFF
          : (std::bit_cast<std::uintptr_t>(entry.material) >> 4 & 0x3FFFFF) << 24 | distance >> 8;
  return std::uint64_t(group) << 62 | order << 46 | rest;
}

struct Ordered {
  std::uint64_t key;
  std::uint32_t entry;
  bool operator<(const Ordered& other) const {
    return std::pair(key, entry) < std::pair(other.key, other.entry);
  }
};

// Air and light

const Air& AirOf(const Camera& camera, const DioramaFilter& scene) {
  static const Air defaultAir;
  if (const Air* own = camera.Owner().Get<Air>(); own && own->Running()) return *own;
  const Air* found = nullptr;
  ForEachRunning<Air>([&](const Air& air) {
    if (found && air.order <= found->order) return;
    if (scene.Has(air) && !air.Owner().Get<Camera>()) found = &air;
  });
  return found ? *found : defaultAir;
}

/// The distances from the eye at which the fog starts, and at which it hides everything.
struct Fog {
  float start = INFINITY, end = INFINITY;
  /// If true, only the horizontal distance counts, so that the ground is visible from high above.
  bool isFlat = false;

  float DistanceTo(vec3 point, vec3 eye) const {
    if (isFlat) point.y = eye.y;
    return glm::distance(point, eye);
  }
};
Fog FogOf(const Camera& camera, const Air& air) {
  if (camera.clear != Camera::Clear::Sky) return {};
  if (camera.haze.a > 0 && camera.sight < camera.farClip) return {0, camera.sight};
  if (air.fog) return {camera.farClip * 2 / 3, camera.farClip, true};
  return {};
}

/// The distance of the far clipping plane. With flat fog the ground below must be inside it.
float FarClipOf(const Camera& camera, const Fog& fog) {
  // The camera is expected to be at most this many units above the ground.
  constexpr float MaxHeight = 250;
  return fog.isFlat ? std::hypot(camera.farClip, MaxHeight) : camera.farClip;
}
mat4 ProjectionOf(const Camera& camera, const Fog& fog) {
  mat4 projection = camera.Projection();
  if (camera.orthographicSize > 0) return projection;
  const float near = camera.nearClip, far = FarClipOf(camera, fog);
  projection[2][2] = (far + near) / (far - near);
  projection[3][2] = -2 * far * near / (far - near);
  return projection;
}

struct PointLight {
  vec3 position;
  float range, distance;
  vec4 color;
};

/// Sets the sun in `now`, and lists the point lights from near to far.
void CollectLights(const DioramaFilter& scene, Gpu::Surroundings& now,
                   std::vector<PointLight>& lights) {
  lights.clear();
  ForEachRunning<Light>([&](const Light& light) {
    if (!scene.Has(light)) return;
    vec4 color = vec4(light.color) * light.intensity;
    if (light.kind == Light::Kind::Sun) {
      now.toSun = vec4(-light.Owner().Forward(), 0);
      now.sunColor = color;
    } else if (light.range > 0) {
      vec3 position = light.Owner().Position();
      lights.push_back({position, light.range, glm::distance(position, vec3(now.eye)), color});
    }
  });
  std::sort(lights.begin(), lights.end(),
            [](const auto& a, const auto& b) { return a.distance < b.distance; });
  // Lamps look weaker in daylight, as if the eye had adapted to it.
  const float daylight = now.ambient.g + now.sunColor.g;
  for (auto& light : lights) light.color *= std::clamp((1.2f - daylight) * 2, 0.12f, 1.0f);
}

Gpu::PointLights LightsOn(const DrawList::Entry& entry, const std::vector<PointLight>& lights) {
  Gpu::PointLights found;
  if (lights.empty()) return found;
  for (const auto& light : lights) {
    vec3 nearest = glm::clamp(light.position, entry.bounds.Min(), entry.bounds.Max());
    if (glm::distance(nearest, light.position) >= light.range) continue;
    found.positions[found.count] = vec4(light.position, 1 / light.range);
    found.colors[found.count] = light.color;
    if (++found.count == Shader::Lights) break;
  }
  return found;
}

const Material& SkyOf(const Camera& camera, const Air& air) {
  static const auto defaultSky = [] {
    auto sky = std::make_shared<Material>();
    sky->shader = "sky";
    sky->color = {0.25f, 0.55f, 0.95f, 1};
    return sky;
  }();
  return *(camera.sky ? camera.sky : air.sky ? air.sky : defaultSky);
}

/// The depth-buffer value up to which there is no fog.
float DepthOfFog(const Gpu::Surroundings& now, const mat4& projection) {
  // Fog starts at a distance from the eye. Measured along the view direction, that is nearest in
  // the picture's corners.
  float nearest = now.fog.x / glm::length(vec3(now.lens.x, now.lens.y, 1));
  vec4 clip = projection * vec4(0, 0, std::max(nearest, now.lens.z), 1);
  return std::min(clip.z / clip.w, 1.0f);
}

Gpu::Surroundings SurroundingsOf(const Camera& camera, const Air& air, const Fog& fog,
                                 const mat4& projection, const mat4& toClip) {
  Gpu::Surroundings now;
  now.eye = vec4(camera.Owner().Position(), 1);
  now.ambient = air.ambient;
  now.fogColor = air.fogColor;
  now.skyColor = SkyOf(camera, air).color;
  now.haze = camera.haze;
  now.lens = {1 / projection[0][0], 1 / projection[1][1], camera.nearClip, FarClipOf(camera, fog)};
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
void SetShaderValue(const std::string& name, float value) { Gpu::SetGlobal(name, value); }

std::shared_ptr<Texture> ReadScreen() {
  auto picture = Screen().Read();
  // The surfaces leave their alpha in the target, but the window's picture is opaque.
  for (Pixel& pixel : picture->Change()) pixel.a = 255;
  return picture;
}

void DrawList::Add(const Mesh& mesh, int triangleList, const Material& material,
                   const mat4& matrix) {
  Bounds bounds = mesh.GetBounds().Transformed(matrix);
  entries.push_back(
      {&mesh, triangleList, &material, matrix, bounds, glm::distance(bounds.center, eye)});
}

/// Draws the picture of one camera. It is a friend of Renderer, so that it can mark the renderers
/// that are in view.
struct CameraDrawing {
  Camera& camera;
  const DioramaFilter scene{camera};
  const Air& air = AirOf(camera, scene);
  const Fog fog = FogOf(camera, air);
  const mat4 projection = ProjectionOf(camera, fog);

  /// Marks the renderers that the camera sees, and lists what they draw if there is a window.
  /// Everything farther away than `sight` is hidden by fog.
  void Collect(LayerMask layers, const mat4& toClip, float sight, DrawList& list) const {
    static int pictureCount = 0;
    list.entries.clear();
    list.partMatrices.clear();
    list.eye = camera.Owner().Position();
    list.layers = layers;
    // An object is drawn with a simpler mesh if the details that this mesh lacks would be smaller
    // than this many pixels on the screen.
    constexpr float MinDetailPixels = 3;
    // The height in pixels of an object that is one unit high and one unit away.
    const float pixelsPerUnit = camera.PixelArea().w * projection[1][1] / 2;
    list.far =
        camera.orthographicSize > 0 ? INFINITY : pixelsPerUnit * Mesh::FineDetail / MinDetailPixels;
    list.number = ++pictureCount;
    Frustum frustum(toClip);
    const bool mayHide = isHidden && camera.orthographicSize <= 0 && !scene.InDiorama() &&
                         layers != Layer::Mask(Layer::Sky);
    ForEachRunning<Renderer>([&](Renderer& renderer) {
      if (!renderer.visible || !(Layer::Mask(renderer.Owner().Layer()) & layers)) return;
      Bounds bounds = renderer.WorldBounds();
      if (bounds.size == vec3(0) || !frustum.Sees(bounds)) return;
      vec3 nearest = glm::clamp(list.eye, bounds.Min(), bounds.Max());
      if (fog.DistanceTo(nearest, list.eye) > sight || !scene.Has(renderer)) return;
      renderer.inViewNow_ = true;
      if (Window::IsOpen() && !(mayHide && isHidden(list.eye, bounds))) renderer.Draw(camera, list);
    });
  }

  /// Draws what the camera sees of some layers, and calls `between` after the opaque surfaces and
  /// before the transparent ones.
  template <class Between>
  void DrawLayers(LayerMask layers, const mat4& toClip, float sight,
                  const std::vector<PointLight>& lights, const Between& between) const {
    // The lists are static to reuse their memory. `between` may call this function again to draw
    // the sky, but that is another instance of the template, with its own lists.
    static DrawList list;
    static std::vector<Ordered> ordered;
    Collect(layers, toClip, sight, list);
    if (!Window::IsOpen()) return;
    ordered.clear();
    for (const auto& entry : list.entries)
      ordered.push_back({SortKey(entry), static_cast<std::uint32_t>(ordered.size())});
    std::sort(ordered.begin(), ordered.end());

    auto drawUntil = [&, next = ordered.begin()](Group end) mutable {
      for (; next != ordered.end(); ++next) {
        const auto& entry = list.entries[next->entry];
        if (GroupOf(*entry.material) >= end) break;
        Gpu::Draw(*entry.mesh, entry.list, *entry.material, toClip * entry.matrix, entry.matrix,
                  LightsOn(entry, lights),
                  {list.partMatrices.data() + entry.firstPartMatrix, std::size_t(entry.partCount)});
      }
    };
    drawUntil(Transparent);
    between();
    drawUntil(static_cast<Group>(OnTop + 1));
  }

  /// Draws the objects of the layer Sky and the sky's material behind everything that was drawn so
  /// far.
  void DrawSky(const Gpu::Surroundings& now) const {
    static const Mesh grid = [] {
      // With many small squares, a shader can compute soft colours per vertex instead of per pixel.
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
    // The whole sky is drawn at the depth where fog starts, and without fog.
    float depth = DepthOfFog(now, projection);
    Gpu::Surroundings clear = now;
    clear.fog = Gpu::Surroundings().fog;
    Gpu::Begin(clear);
    mat4 flat = projection, toClip(1);
    for (int i = 0; i < 4; ++i) flat[i][2] = depth * flat[i][3];
    toClip[3][2] = depth;
    Gpu::DrawBehind(true);
    DrawLayers(Layer::Mask(Layer::Sky), flat * camera.View(), INFINITY, {},
               [&] { Gpu::Draw(grid, 0, SkyOf(camera, air), toClip); });
    Gpu::DrawBehind(false);
    Gpu::Begin(now);
  }

  void Draw() const {
    static std::vector<PointLight> lights;
    mat4 toClip = projection * camera.View();
    LayerMask layers = camera.layers & ~Layer::Mask(Layer::Sky);
    bool withSky = camera.clear == Camera::Clear::Sky;
    if (!Window::IsOpen()) return DrawLayers(layers, toClip, fog.end, lights, [] {});

    const Target& target = camera.target ? *camera.target : Screen();
    Gpu::DrawInto(target, camera.PixelArea());
    Gpu::Surroundings now = SurroundingsOf(camera, air, fog, projection, toClip);
    CollectLights(scene, now, lights);
    Gpu::Begin(now);
    if (camera.clear != Camera::Clear::Nothing) {
      glDepthMask(true);
      Color c = withSky ? Color{0, 0, 0, 0} : camera.background;
      glClearColor(c.r, c.g, c.b, c.a);
      glClear(GL_DEPTH_BUFFER_BIT |
              (camera.clear == Camera::Clear::Depth ? 0 : GL_COLOR_BUFFER_BIT));
    }
    DrawLayers(layers, toClip, fog.end, lights, [&] {
      if (withSky) DrawSky(now);
      bool shaded = quality == 2 && Gpu::GetGlobal("_SSAO") < 0 && camera.orthographicSize <= 0 &&
                    !scene.InDiorama();
      if (shaded && camera.clear != Camera::Clear::Nothing) DrawOcclusion(target, Gpu::Area());
    });
    if (withSky && camera.target) Gpu::MakeOpaque();

    if (camera.drawn.Empty()) return;
    Gpu::Begin({});
    camera.drawn();
  }

  /// Calls OnVisible or OnInvisible on the objects whose renderers came into view or left it.
  static void ReportChanges() {
    static std::vector<Ref<Renderer>> changed;
    changed.clear();
    detail::ForEachLive<Renderer>([](Renderer& renderer) {
      // A renderer in the kept picture is still visible.
      renderer.inViewNow_ |= keptPicture && renderer.inView_;
      if (renderer.inView_ != renderer.inViewNow_) changed.push_back(renderer);
      renderer.inView_ = renderer.inViewNow_;
      renderer.inViewNow_ = false;
      return false;
    });
    for (const auto& renderer : changed)
      if (renderer) ReportChange(*renderer);
  }

  static void ReportChange(const Renderer& renderer) {
    const auto& components = renderer.Owner().Components();
    for (std::size_t i = 0; i < components.size(); ++i) {  // a callback may add components
      Component& component = *components[i];
      Guarded([&] { renderer.inView_ ? component.OnVisible() : component.OnInvisible(); },
              component.GetType().fullName.c_str());
    }
  }
};

namespace {
bool drawingOverlays = false;

void BeginOverlay() {
  Gpu::DrawInto(Screen(), WholeScreen());
  Gpu::Begin({});
}
}  // namespace

void Camera::KeepPicture(bool kept) {
  keepsPicture = kept;
  if (!kept) keptPicture = nullptr;
}

void Camera::DrawNow() {
  CameraDrawing{*this}.Draw();
  if (drawingOverlays) BeginOverlay();  // restores the state for the overlay that called DrawNow
}

void Renderer::OnDisabled() {
  inViewNow_ = false;
  if (std::exchange(inView_, false)) CameraDrawing::ReportChange(*this);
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
    auto next = std::find_if(cameras.begin(), cameras.end(),
                             [&](const auto& other) { return other->order > camera.order; });
    cameras.insert(next, camera);
  });
  SetShaderValue("_UnscaledTime", static_cast<float>(Clock::UnscaledTime()));
  const bool usesKeptPicture = keptPicture && keptPicture->Width() == Window::Width() &&
                               keptPicture->Height() == Window::Height();
  if (usesKeptPicture)
    std::erase_if(cameras, [](const auto& camera) {
      return camera->order < Camera::AboveCanvas && !camera->target;
    });
  if (Window::IsOpen()) {
    GpuObject::DeleteUnowned();
    if (usesKeptPicture)
      keptPicture->CopyTo(Screen());
    else if (std::none_of(cameras.begin(), cameras.end(), CoversScreen)) {
      Gpu::DrawInto(Screen(), WholeScreen());
      glClearColor(0, 0, 0, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
  }
  auto drawCameras = [next = cameras.begin()](int end) mutable {
    for (; next != cameras.end() && (!*next || (*next)->order < end); ++next)
      if (*next) Guarded([&] { (*next)->DrawNow(); }, "Camera");
  };
  drawCameras(Camera::AboveCanvas);
  if (keepsPicture && !usesKeptPicture) {
    keptPicture = Target::Create(Window::Width(), Window::Height());
    if (Window::IsOpen()) Screen().CopyTo(*keptPicture);
  }
  if (Window::IsOpen() && !Overlays().empty()) {
    BeginOverlay();
    drawingOverlays = true;
    for (const auto& overlay : Overlays()) Guarded(overlay, "overlay");
    drawingOverlays = false;
  }
  drawCameras(std::numeric_limits<int>::max());
  CameraDrawing::ReportChanges();
});

/// Waits until the GPU has drawn the previous frame. This is needed while the window is invisible:
/// no display slows the game down then, and undrawn frames would pile up in the driver.
void WaitForLastFrame() {
  static GLsync drawn = nullptr;
  static int window = 0;
  if (std::exchange(window, GpuObject::window) != GpuObject::window)
    drawn = nullptr;  // `drawn` belonged to an old window, and was deleted with it
  if (drawn) glClientWaitSync(drawn, GL_SYNC_FLUSH_COMMANDS_BIT, 1'000'000'000);
  glDeleteSync(drawn);
  drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

LoopStep show(Phase::Show, [] {
  if (!Window::IsOpen()) return;
  if (!Window::IsVisible()) return WaitForLastFrame();
  Target& screen = Screen();
  screen.Bind();
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, screen.Width(), screen.Height(), 0, 0, screen.Width(), screen.Height(),
                    GL_COLOR_BUFFER_BIT, GL_NEAREST);
  Window::Show();
});

LoopStep reset(Phase::Reset, [] {
  SetQuality(1);
  Camera::KeepPicture(false);
});
}  // namespace

}  // namespace engine
