/*
 * Draws the lines and labels that code hands to Sketch objects, which are switched on by name.
 * Sketch::Draw stores them with an expiry time in two shared lists, from which loop steps remove
 * the expired ones. Sketch::Show creates a SketchRenderer once a sketch is on; for each camera it
 * turns the strokes into quads that face the viewer and works out where the labels go, and an
 * overlay then paints these. Sketches with a live callback are asked for their marks during that
 * drawing, and such marks last for one camera only.
 */
#include "engine/sketch/sketch.h"

#include <set>

#include "engine/canvas/painter.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/graphics/billboard.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/overlay.h"
#include "engine/walkthrough/command.h"

namespace engine {

namespace {
/// What lines and labels have in common.
struct Mark {
  const Sketch* sketch;
  double until;   // the game time up to which it stays
  bool fromStep;  // drawn in a physics step, and so kept at least until the next step
};
struct Stroke : Mark {
  vec3 from, to;
  Color color;
};
struct Label : Mark {
  vec3 position;
  std::string text;
  Color color;
};
std::vector<Stroke> strokes;
std::vector<Label> labels;
// True from the BeforeStep phase to the AfterSteps phase; Sketch::Draw copies it into each mark.
bool inStep = false;

template <class Condition>
void RemoveIf(const Condition& condition) {
  std::erase_if(strokes, condition);
  std::erase_if(labels, condition);
}
// Marks from physics steps are removed only before the next step, so they stay visible in frames
// in which no step runs. A mark with 0 seconds goes at the first removal of its kind.
void RemoveExpired(bool fromStep) {
  RemoveIf(
      [=](const Mark& mark) { return mark.fromStep == fromStep && mark.until <= Clock::Time(); });
}
}  // namespace

struct Sketches {
  // The list is local to a function so that Sketch objects in other files can register during
  // static initialization, in whatever order the files come.
  static std::vector<const Sketch*>& All() {
    static std::vector<const Sketch*> all;
    return all;
  }
  // Removing the marks makes the sketch vanish at once, even if they had seconds left.
  static void Set(const Sketch& sketch, bool on) {
    sketch.on_ = on;
    if (!on) RemoveIf([&](const Mark& mark) { return mark.sketch == &sketch; });
  }
  static void DrawLive(vec3 eye) {
    for (const Sketch* sketch : All())
      if (sketch->on_ && sketch->draw_) sketch->draw_(*sketch, eye);
  }
};

namespace {
constexpr float LineWidth = 2;  // the width of all drawn lines, in pixels

struct PlacedText {
  TextLayout layout;
  Drawing drawing;
  vec2 pixel{0};
};
std::vector<PlacedText> texts;  // the labels to draw in this frame

void PlaceLabel(const Camera& camera, const Label& label) {
  vec3 pixel = camera.ToScreen(label.position);
  if (pixel.z < camera.nearClip) return;
  PlacedText& text = texts.emplace_back();
  TextStyle style;
  style.size = 15;
  style.wrap = style.tags = false;
  text.layout.Set(label.text, style, vec2(0));
  text.drawing.Text(text.layout, vec2(0), label.color, {.outline = 2});
  text.pixel = pixel + vec3(0, 10, 0);
}

/// Draws the lines with the same width at any distance. Hidden parts are drawn faintly.
class SketchRenderer : public Renderer {
 public:
  DESCRIBE(SketchRenderer, Renderer)

  Bounds WorldBounds() const override { return {vec3(0), vec3(1e6f)}; }

  void Draw(const Camera& camera, DrawList& list) override {
    if (camera.target || camera.order >= Camera::AboveCanvas) return;
    const Viewer viewer(camera);
    // Live callbacks add their marks to the shared lists, and cutting the lists back to these
    // sizes removes them again. So a callback may only add marks; hiding a sketch there would
    // shorten the lists and upset the sizes.
    const std::size_t strokesBefore = strokes.size(), labelsBefore = labels.size();
    Sketches::DrawLive(viewer.eye);
    Build(camera, viewer);
    for (const Label& label : labels) PlaceLabel(camera, label);
    strokes.resize(strokesBefore);
    labels.resize(labelsBefore);
    list.Add(mesh_, 0, Clear(), mat4(1));
    // The same lines once more, without the depth test and at a quarter of the opacity, so that
    // parts behind other things show through.
    list.Add(mesh_, 0, Faint(), mat4(1));
  }

 private:
  static const Material& Clear() {
    static const Material clear = *PlainMaterial();
    return clear;
  }
  static const Material& Faint() {
    static const Material faint = [] {
      Material material = *PlainMaterial();
      material.depth = false;
      material.color.a = 0.25f;
      return material;
    }();
    return faint;
  }

  void Build(const Camera& camera, const Viewer& viewer) {
    const float height = std::max(camera.PixelArea().w, 1.0f);
    const float slope = std::tan(glm::radians(camera.fieldOfView / 2));
    auto depthOf = [&](vec3 point) { return glm::dot(point - viewer.eye, viewer.forward); };
    // Half the line width in world units at this depth. The view is 2 * depth * slope units high
    // there. With 90 degrees, depth 10 and 1000 pixels that is 20 units, so a pixel measures 0.02;
    // 2 / 1000 * 10 gives 0.02 on each side, 2 pixels in all.
    auto halfWidth = [&](float depth) {
      return LineWidth / height * (viewer.flat ? camera.orthographicSize : depth * slope);
    };
    SetQuadCount(mesh_, strokes.size());
    Vertex* next = mesh_.vertices.data();
    for (const Stroke& stroke : strokes) {
      vec3 from = stroke.from, to = stroke.to;
      // Clips the line at the near plane, because points behind the camera can't be projected.
      const float begin = depthOf(from), end = depthOf(to), nearest = camera.nearClip;
      // With the near plane at 0.1 and depths from -0.9 to 1.1, the factor is 1.0 / 2.0, so the
      // line starts at its middle. A line wholly behind the plane stays as it is.
      if (begin < nearest && end > nearest)
        from = glm::mix(from, to, (nearest - begin) / (end - begin));
      if (end < nearest && begin > nearest)
        to = glm::mix(to, from, (nearest - end) / (begin - end));
      // At right angles to both the line and the direction to the eye, so that the flat quad faces
      // the camera.
      const vec3 side = Normalized(glm::cross(to - from, viewer.ToEye((from + to) / 2.0f)));
      auto add = [&](vec3 point, float sign) {
        *next++ = {point + side * sign * halfWidth(std::max(depthOf(point), nearest)),
                   Up,
                   {},
                   {},
                   stroke.color};
      };
      add(from, -1);
      add(from, 1);
      add(to, 1);
      add(to, -1);
    }
    mesh_.Changed();
  }

  Mesh mesh_;
};

Ref<SketchRenderer> drawing;

void ShowOrHide() {
  const auto& all = Sketches::All();
  bool any = std::ranges::any_of(all, [](const Sketch* sketch) { return sketch->On(); });
  if (any && !drawing) drawing = CreateObject("sketches").Add<SketchRenderer>();
  if (!any && drawing) Destroy(&drawing->Owner());
}

const LoopStep beforeStep(Phase::BeforeStep, [] {
  RemoveExpired(true);
  inStep = true;
});
const LoopStep afterSteps(Phase::AfterSteps, [] { inStep = false; });
const LoopStep shown(Phase::Show, [] { RemoveExpired(false); });
const LoopStep reset(Phase::Reset, [] {
  for (const Sketch* sketch : Sketches::All()) Sketches::Set(*sketch, false);
});

const Overlay drawLabels([] {
  if (texts.empty()) return;
  static Painter painter;
  painter.Begin();
  for (const PlacedText& text : texts) {
    mat4 matrix(1);
    matrix[3] = vec4(text.pixel, 0, 1);
    painter.Add(text.drawing, matrix);
  }
  painter.End();
  texts.clear();
});

std::string List() {
  std::string all;
  for (const std::string& name : Sketch::Names()) all += (all.empty() ? "" : ", ") + name;
  return all;
}

const Command sketch(
    "sketch", "NAME...: draws these invisible things, and no others. Alone, tells what there is",
    [](const Words& words) {
      // Everything is hidden first, even when no name is given. If a name is unknown, those before
      // it stay on.
      for (const std::string& name : Sketch::Names()) Sketch::Show(name, false);
      for (std::size_t i = 0; i < words.Count(); ++i)
        if (!Sketch::Show(words[i]))
          throw std::runtime_error("there is no \"" + words[i] + "\", but " + List());
      return words.Count() ? "" : List();
    });
}  // namespace

Sketch::Sketch(std::string name, Live draw) : name_(std::move(name)), draw_(std::move(draw)) {
  Sketches::All().push_back(this);
}

bool Sketch::Show(std::string_view name, bool on) {
  bool found = false;
  for (const Sketch* sketch : Sketches::All()) {
    // Several sketches may share a name, so the search goes on after a match.
    if (sketch->name_ != name) continue;
    Sketches::Set(*sketch, on);
    found = true;
  }
  ShowOrHide();
  return found;
}

bool Sketch::Shown(std::string_view name) {
  return std::ranges::any_of(
      Sketches::All(), [&](const Sketch* sketch) { return sketch->name_ == name && sketch->on_; });
}

std::vector<std::string> Sketch::Names() {
  std::set<std::string> names;
  for (const Sketch* sketch : Sketches::All()) names.insert(sketch->name_);
  return {names.begin(), names.end()};
}

// Turns n points into n - 1 lines, with the label at the last point. A single point gives just a
// label, which Box, Sphere and Capsule make use of. It doesn't test on_ itself.
void Sketch::Draw(std::span<const vec3> points, const SketchLook& look) const {
  if (points.empty()) return;
  const Mark mark{this, Clock::Time() + look.seconds, inStep};
  for (std::size_t i = 1; i < points.size(); ++i)
    strokes.push_back({mark, points[i - 1], points[i], look.color});
  if (!look.label.empty())
    labels.push_back({mark, points.back(), std::string(look.label), look.color});
}

void Sketch::Box(vec3 center, vec3 size, quat rotation, const SketchLook& look) const {
  if (!on_) return;
  auto corner = [&](int i) {
    // The bits of i choose the side along x, y and z: corner 5 is 1 + 4, so it lies at +x, -y, +z.
    return center + rotation * (size * vec3(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f,
                                            i & 4 ? 0.5f : -0.5f));
  };
  SketchLook plain = look;
  plain.label = {};
  // An edge runs from a corner without the axis's bit to the one with it, so each of the 12 edges
  // is drawn once.
  for (int i = 0; i < 8; ++i)
    for (int axis : {1, 2, 4})
      if (!(i & axis)) Draw({corner(i), corner(i | axis)}, plain);
  Draw({center + Up * size.y * 0.5f}, look);
}

/// Draws an arc that starts at `center + from` and turns towards `center + over`.
void Sketch::Arc(vec3 center, vec3 from, vec3 over, float degrees, const SketchLook& look) const {
  constexpr float Step = 15;  // the arc consists of straight lines, one for this many degrees
  SketchLook plain = look;
  plain.label = {};
  vec3 last = center + from;
  // For a circle, `from` and `over` must be at right angles and equally long; 360 degrees then
  // give 24 lines. The arc ends at the last full step: 100 degrees end at 90.
  for (float angle = Step; angle <= degrees; angle += Step) {
    vec3 next =
        center + from * std::cos(glm::radians(angle)) + over * std::sin(glm::radians(angle));
    Draw({last, next}, plain);
    last = next;
  }
}

void Sketch::Sphere(vec3 center, float radius, const SketchLook& look) const {
  if (!on_) return;
  Arc(center, Right * radius, Up * radius, 360, look);
  Arc(center, Up * radius, Forward * radius, 360, look);
  Arc(center, Forward * radius, Right * radius, 360, look);
  Draw({center + Up * radius}, look);
}

void Sketch::Capsule(vec3 a, vec3 b, float radius, const SketchLook& look) const {
  if (!on_) return;
  const quat turn = FromTo(Up, b - a);
  const vec3 along = turn * Up * radius;
  SketchLook plain = look;
  plain.label = {};
  for (vec3 axis : {Right, Forward}) {
    const vec3 side = turn * axis * radius,
               other = turn * (axis == Right ? Forward : Right) * radius;
    Draw({a + side, b + side}, plain);
    Draw({a - side, b - side}, plain);
    // Half circles that form the caps: the one at a bulges away from b, the one at b away from a.
    Arc(a, side, -along, 180, look);
    Arc(b, side, along, 180, look);
    // Each pass draws one ring: round a for Right, round b for Forward.
    Arc(axis == Right ? a : b, side, other, 360, look);
  }
  Draw({b + along}, look);
}

}  // namespace engine
