#include "engine/animation/clip.h"

#include <algorithm>
#include <limits>

#include "engine/core/log.h"

namespace engine {

namespace {

using Property = Clip::Property;

/// Finds the property that an attribute animates: a field of the component, or one of the object's
/// own properties if `component` is null.
Property FindProperty(const Type* component, std::string_view name) {
  if (component) {
    const Field* field = component->FindField(name);
    return {Property::Component, component, field, field ? field->numbers : 0};
  }
  if (name == "position") return {Property::Position, nullptr, nullptr, 3};
  if (name == "rotation") return {Property::Rotation, nullptr, nullptr, 3};
  if (name == "scale") return {Property::Scale, nullptr, nullptr, 3};
  if (name == "active") return {Property::Active, nullptr, nullptr, 1};
  return {};
}

/// Returns the index of the number that a letter stands for, such as 1 for "y" (of a position) and
/// "g" (of a colour); -1 if the property has no such number.
int AxisOf(std::string_view name, int numbers) {
  auto index = name.size() == 1 ? std::string_view("xyzwrgba").find(name[0]) : name.npos;
  int axis = static_cast<int>(index % 4);
  return index != name.npos && axis < numbers ? axis : -1;
}

/// Reads as many numbers as asked for, or a single one that is used for all of them.
bool ReadValue(std::string_view text, int numbers, float* out) {
  Color color;
  if (numbers == 4 && ReadColor(text, color)) {
    std::copy_n(&color.r, 4, out);
    return true;
  }
  if (ReadNumbers(text, out, numbers)) return true;
  if (!ReadNumbers(text, out, 1)) return false;
  std::fill_n(out, numbers, out[0]);
  return true;
}

/// Reads a list of keyframes into one curve for each number of the property.
bool ReadKeys(std::string_view text, int numbers, const Clip& clip, Curve* curves,
              ReadContext& from) {
  auto parts = SplitList(text);
  auto count = static_cast<float>(parts.size());
  if (parts.empty()) return false;
  for (int n = 0; n < numbers; ++n) curves[n] = {};

  bool allTimed = true, noneTimed = true;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    float value[4], time = 0;
    bool timed = !ReadValue(parts[i], numbers, value);
    if (timed) {
      auto end = std::min(parts[i].find(' '), parts[i].size());
      if (!ReadNumbers(parts[i].substr(0, end), &time, 1) ||
          !ReadValue(parts[i].substr(end), numbers, value))
        // Only the text of a Curve, which animates a single number, can have keys with tangents.
        return numbers == 1 && Value<Curve>::Read(text, *curves, from);
    } else if (parts.size() > 1) {
      time = clip.length * static_cast<float>(i) / (clip.loop ? count : count - 1);
    }
    (timed ? noneTimed : allTimed) = false;
    if (i > 0 && time < curves[0].keys.back().time) return false;
    for (int n = 0; n < numbers; ++n) curves[n].keys.push_back({time, value[n]});
  }
  for (int n = 0; n < numbers; ++n) {
    auto& keys = curves[n].keys;
    if (clip.loop && keys.back().time < clip.length)
      keys.push_back({clip.length, keys.front().value});
    curves[n].loop = clip.loop;
    curves[n].Smooth();
    curves[n].loop = false;  // the animator repeats the whole clip instead
  }
  return allTimed || noneTimed;
}

/// Reads keyframes of a bool, such as "0 true, 0.5 false". Each value holds until the next one.
bool ReadSwitches(std::string_view text, const Clip& clip, Curve* curves, ReadContext& from) {
  std::string numbers;
  for (auto part : SplitList(text)) {
    auto word = part.substr(part.find(' ') + 1);
    if (word != "true" && word != "false") return false;
    numbers +=
        std::string(part.substr(0, part.size() - word.size())) + (word == "true" ? "1, " : "0, ");
  }
  if (!ReadKeys(numbers, 1, clip, curves, from)) return false;
  for (auto& key : curves->keys)
    key.inTangent = key.outTangent = std::numeric_limits<float>::infinity();
  return true;
}

/// Reads the attributes of an <object> (no component) or of a component's element inside it.
void ReadTracks(const pugi::xml_node& node, const std::string& object, const Type* component,
                Clip& clip, ReadContext& from) {
  from.At(node);
  for (const auto& attribute : node.attributes()) {
    std::string_view name = attribute.name(), text = attribute.value();
    if (!component && name == "name") continue;
    auto dot = std::min(name.find('.'), name.size());
    Property property = FindProperty(component, name.substr(0, dot));
    int axis = dot == name.size() ? 0 : AxisOf(name.substr(dot + 1), property.numbers);
    if (!property.numbers || axis < 0) {
      from.Problem(Join(node.name(), " has no \"", name, "\" that can be animated"));
      continue;
    }
    auto track = std::find_if(clip.tracks.begin(), clip.tracks.end(), [&](const auto& t) {
      return t.object == object && t.property == property;
    });
    if (track == clip.tracks.end()) track = clip.tracks.insert(track, {object, property, {}});
    Curve* curves = &track->curves[axis];
    int numbers = dot == name.size() ? property.numbers : 1;
    if (!ReadSwitches(text, clip, curves, from) && !ReadKeys(text, numbers, clip, curves, from))
      from.Problem(Join(name, "=\"", text, "\" can't be read"));
  }
}

void ReadEvent(const pugi::xml_node& node, Clip& clip, ReadContext& from) {
  Clip::Event event;
  ReadRecord(node, event, from);
  if (event.at < 0 || event.at > clip.length) from.Problem("the event is outside the clip");
  // An event at the very end belongs to the pass that ends there, and not to the next one.
  event.at = std::clamp(event.at, 0.0f, clip.length * 0.99999f);
  auto later = [](float at, const Clip::Event& other) { return at < other.at; };
  auto next = std::upper_bound(clip.events.begin(), clip.events.end(), event.at, later);
  clip.events.insert(next, std::move(event));
}

}  // namespace

std::shared_ptr<Clip> Clip::Read(const pugi::xml_node& node, ReadContext& from) {
  auto clip = std::make_shared<Clip>();
  ReadAttributes(node, *clip, from);
  if (!(clip->length > 0)) {
    from.Problem("a clip needs a length in seconds");
    clip->length = 1;
  }
  for (const auto& element : node.children()) {
    if (element.type() != pugi::node_element) continue;
    from.At(element);
    std::string_view kind = element.name();
    if (kind == "event") {
      ReadEvent(element, *clip, from);
    } else if (kind == "object") {
      std::string object = element.attribute("name").value();
      ReadTracks(element, object, nullptr, *clip, from);
      for (const auto& inner : element.children()) {
        if (inner.type() != pugi::node_element) continue;
        from.At(inner);
        if (const Type* component = Type::Find(inner.name()))
          ReadTracks(inner, object, component, *clip, from);
        else
          from.Problem(Join("unknown component \"", inner.name(), "\""));
      }
    } else {
      from.Problem(Join("unknown element \"", kind, "\""));
    }
  }
  return clip;
}

std::shared_ptr<Clip> Clip::FromText(std::string_view text, const std::string& name) {
  ReadContext context(name, text);
  pugi::xml_document document;
  pugi::xml_node node = context.Parse(document);
  return node ? Read(node, context) : nullptr;
}

std::shared_ptr<Clip> Clip::FromFile(const std::string& file) {
  return FromText(Resources::ReadFile(file), file);
}

}  // namespace engine
