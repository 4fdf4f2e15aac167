// The drawing of a frame: who is seen by which camera, and in what order.
#include <GLES3/gl3.h>

#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/card.h"
#include "engine/graphics/overlay.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace engine {

namespace {
Surroundings surroundings;
int quality = 1;
std::shared_ptr<Target> screen;
DrawList list;

std::vector<std::function<void()>>& Overlays() {
  static std::vector<std::function<void()>> all;
  return all;
}

/// The six sides of what a camera sees; each points inward.
struct Frustum {
  vec4 planes[6];

  explicit Frustum(const mat4& toClip) {
    mat4 rows = glm::transpose(toClip);
    for (int i = 0; i < 3; ++i) {
      planes[2 * i] = rows[3] + rows[i];
      planes[2 * i + 1] = rows[3] - rows[i];
    }
  }
  bool Sees(const Bounds& bounds) const {
    vec3 half = bounds.size * 0.5f;
    return std::all_of(std::begin(planes), std::end(planes), [&](const vec4& plane) {
      vec3 normal(plane);
      return glm::dot(normal, bounds.center) + glm::dot(glm::abs(normal), half) + plane.w >= 0;
    });
  }
};

/// Calls for every running component of a class, without a list of them.
template <class T, class Visit>
void ForEachRunning(const Visit& visit) {
  detail::ForEachLive<T>([&](T& one) {
    if (one.Running()) visit(one);
    return false;
  });
}

/// Where the picture is being drawn now.
vec4 current;

Target& Screen() {
  if (!screen || screen->Width() != Window::Width() || screen->Height() != Window::Height())
    screen = Target::Create(Window::Width(), Window::Height());
  return *screen;
}

void DrawInto(const Target& target, vec4 area) {
  target.Bind();
  current = area;
  auto [x, y, width, height] = std::array{int(area.x), int(area.y), int(area.z), int(area.w)};
  glViewport(x, y, width, height);
  glScissor(x, y, width, height);
  glEnable(GL_SCISSOR_TEST);
}
}  // namespace

Surroundings& TheSurroundings() { return surroundings; }
int Quality() { return quality; }
void SetQuality(int level) { quality = std::clamp(level, 0, 2); }
void SetShaderValue(const std::string& name, float value) { Card::SetGlobal(name, value); }

std::shared_ptr<Texture> ReadScreen() { return Screen().Read(); }

void DrawList::Add(const Mesh& mesh, int triangleList, const Material& material,
                   const mat4& matrix) {
  vec3 center = vec3(matrix * vec4(mesh.GetBounds().center, 1));
  entries.push_back({&mesh, triangleList, &material, matrix, glm::distance(center, eye)});
}

/// May touch the renderers' marks.
struct CameraDrawing {
  static void Collect(const Camera& camera, const mat4& toClip) {
    list.entries.clear();
    list.eye = camera.Owner().Position();
    Frustum frustum(toClip);
    ForEachRunning<Renderer>([&](Renderer& renderer) {
      if (!renderer.visible || !(Layer::Mask(renderer.Owner().Layer()) & camera.layers)) return;
      Bounds bounds = renderer.WorldBounds();
      if (bounds.size == vec3(0) || !frustum.Sees(bounds)) return;
      renderer.seenNow_ = true;
      if (Window::IsOpen()) renderer.Draw(camera, list);
    });
  }

  static void Sort() {
    std::sort(list.entries.begin(), list.entries.end(),
              [](const DrawList::Entry& a, const DrawList::Entry& b) {
                auto group = [](const Material& m) { return std::min(int(m.surface), 2); };
                int groupA = group(*a.material), groupB = group(*b.material);
                if (groupA != groupB) return groupA < groupB;
                if (a.material->order != b.material->order)
                  return a.material->order < b.material->order;
                if (groupA == 2) return a.distance > b.distance;
                if (a.material != b.material) return a.material < b.material;
                return a.distance < b.distance;
              });
  }

  static Card::Air AirOf(const mat4& toClip) {
    Card::Air air;
    air.eye = vec4(list.eye, 1);
    air.ambient = surroundings.ambient;
    air.fogColor = surroundings.fogColor;
    air.fog = surroundings.fog
                  ? vec4(surroundings.fogStart,
                         1 / std::max(surroundings.fogEnd - surroundings.fogStart, 0.001f), 0, 0)
                  : vec4(1e9f, 0, 0, 0);
    air.fromClip = glm::inverse(toClip);
    ForEachRunning<Light>([&](Light& light) {
      if (light.kind != Light::Kind::Sun) return;
      air.toSun = vec4(-light.Owner().Forward(), 0);
      air.sunColor = vec4(light.color) * light.intensity;
    });
    return air;
  }

  static void DrawSky(const Camera& camera) {
    static const auto usual = [] {
      auto sky = std::make_shared<Material>();
      sky->shader = "sky";
      sky->color = {0.25f, 0.55f, 0.95f, 1};
      return sky;
    }();
    static const Mesh cover = [] {
      Mesh mesh;
      mesh.AddQuad({-1, -1, 1}, {-1, 1, 1}, {1, 1, 1}, {1, -1, 1}, {0, 0}, {1, 1});
      return mesh;
    }();
    const Material& sky = camera.sky ? *camera.sky : surroundings.sky ? *surroundings.sky : *usual;
    Card::Draw(cover, 0, sky, mat4(1), mat4(1), {});
  }

  static void Draw(Camera& camera) {
    mat4 toClip = camera.Projection() * camera.View();
    Collect(camera, toClip);
    if (!Window::IsOpen()) return;
    Sort();

    DrawInto(camera.target ? *camera.target : Screen(), camera.PixelArea());
    Card::Begin(AirOf(toClip));
    if (camera.clear != Camera::Clear::Nothing) {
      glDepthMask(true);
      Color c = camera.background;
      glClearColor(c.r, c.g, c.b, c.a);
      glClear(GL_DEPTH_BUFFER_BIT |
              (camera.clear == Camera::Clear::Color ? GL_COLOR_BUFFER_BIT : 0));
    }
    bool skyToCome = camera.clear == Camera::Clear::Sky;
    for (const auto& entry : list.entries) {
      if (skyToCome && entry.material->surface >= Surface::Blended) {
        DrawSky(camera);
        skyToCome = false;
      }
      Card::Draw(*entry.mesh, entry.list, *entry.material, toClip * entry.matrix, entry.matrix, {});
    }
    if (skyToCome) DrawSky(camera);
    if (!camera.drawn.Empty()) {
      Card::Begin({});
      camera.drawn();
    }
  }

  static void TellWhoIsSeen() {
    static std::vector<Ref<Renderer>> changed;
    changed.clear();
    detail::ForEachLive<Renderer>([](Renderer& renderer) {
      if (renderer.seen_ != renderer.seenNow_) changed.push_back(renderer);
      renderer.seen_ = renderer.seenNow_;
      renderer.seenNow_ = false;
      return false;
    });
    for (const auto& renderer : changed)
      if (renderer) Tell(*renderer, renderer->seen_);
  }

  static void Tell(Renderer& renderer, bool seen) {
    const auto& components = renderer.Owner().Components();
    for (std::size_t i = 0; i < components.size(); ++i) {
      Component& component = *components[i];
      Guarded([&] { seen ? component.OnVisible() : component.OnInvisible(); },
              component.GetType().fullName.c_str());
    }
  }
};

void Camera::DrawNow() { CameraDrawing::Draw(*this); }

void Renderer::OnDisabled() {
  if (!std::exchange(seen_, false)) return;
  CameraDrawing::Tell(*this, false);
}

Overlay::Overlay(std::function<void()> draw) { Overlays().push_back(std::move(draw)); }

void DrawNow(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip) {
  Card::MaterialsChanged();
  Card::Draw(mesh, triangleList, material, toClip, mat4(1), {});
}

mat4 PixelsToClip() {
  mat4 matrix(1);
  matrix[0][0] = 2 / current.z;
  matrix[1][1] = 2 / current.w;
  matrix[3] = {-1, -1, 0, 1};
  return matrix;
}

void ClipTo(vec4 pixels) {
  vec2 low = glm::max(glm::round(vec2(pixels)), vec2(0));
  vec2 high =
      glm::min(glm::round(vec2(pixels) + vec2(pixels.z, pixels.w)), vec2(current.z, current.w));
  vec2 size = glm::max(high - low, vec2(0));
  glScissor(int(current.x + low.x), int(current.y + low.y), int(size.x), int(size.y));
}

void StopClipping() { glScissor(int(current.x), int(current.y), int(current.z), int(current.w)); }

namespace {
void DrawFrame() {
  static std::vector<Camera*> cameras;
  cameras.clear();
  ForEachRunning<Camera>([](Camera& camera) { cameras.push_back(&camera); });
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](Camera* a, Camera* b) { return a->order < b->order; });
  if (Window::IsOpen()) {
    OnCard::DeleteUnowned();
    bool covered = std::any_of(cameras.begin(), cameras.end(), [](Camera* camera) {
      return !camera->target && camera->clear <= Camera::Clear::Color &&
             camera->area == vec4(0, 0, 1, 1);
    });
    if (!covered) {
      DrawInto(Screen(), vec4(0, 0, Window::Width(), Window::Height()));
      glClearColor(0, 0, 0, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
  }
  auto next = cameras.begin();
  for (; next != cameras.end() && (*next)->order < Camera::AboveCanvas; ++next)
    CameraDrawing::Draw(**next);
  if (Window::IsOpen()) {
    DrawInto(Screen(), vec4(0, 0, Window::Width(), Window::Height()));
    Card::Begin({});
    for (const auto& draw : Overlays()) Guarded(draw, "overlay");
    StopClipping();
  }
  for (; next != cameras.end(); ++next) CameraDrawing::Draw(**next);
  CameraDrawing::TellWhoIsSeen();
}

LoopStep draw(Phase::Draw, DrawFrame);
LoopStep show(Phase::Show, [] {
  if (!Window::IsVisible()) return;
  Target& done = Screen();
  done.Bind();
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, done.Width(), done.Height(), 0, 0, done.Width(), done.Height(),
                    GL_COLOR_BUFFER_BIT, GL_NEAREST);
  Window::Show();
});
}  // namespace

}  // namespace engine
