/*
 * Evaluates keyframe curves as cubic Hermite segments, computes their tangents, and converts them
 * from and to text. Evaluation relies on keys sorted by time, so reading rejects text that breaks
 * this order. Reading smooths the whole curve first and then puts back the tangents given in the
 * text. Printing writes both tangents of each key, so they count as explicit when read again.
 */
#include "engine/animation/curve.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  const Key &first = keys.front(), &last = keys.back();
  if (loop && last.time > first.time) {
    float length = last.time - first.time;
    // fmod keeps the sign of its first argument. With keys from 1 to 3, time 0 gives -1 here, and
    // the next line adds the length 2 and ends at time 2.
    time = std::fmod(time - first.time, length);
    time = first.time + (time < 0 ? time + length : time);
  }
  if (time <= first.time) return first.value;
  // Negated so that a NaN time ends here too. After this the time lies strictly between the first
  // and last key, so the search finds a key that also has a predecessor.
  if (!(time < last.time)) return last.value;

  auto next = std::upper_bound(keys.begin(), keys.end(), time,
                               [](float t, const Key& key) { return t < key.time; });
  const Key &a = next[-1], &b = *next;
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
  // Above 0 even if keys share a time, because the search passes all keys at or before `time`.
  float length = b.time - a.time;
  float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  // Tangents are slopes per unit of time, but t runs from 0 to 1, hence the factor `length`. At t
  // = 0.5 the four weights are 0.5, 0.125, 0.5 and -0.125.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * (a.outTangent * length) +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * (b.inTangent * length);
}

void Curve::Smooth() {
  auto slope = [&](std::size_t i) {
    float length = keys[i + 1].time - keys[i].time;
    // Keys at the same time count as slope 0, which makes the tangents beside such a jump flat.
    return length > 0 ? (keys[i + 1].value - keys[i].value) / length : 0;
  };
  // The tangent is flat at peaks and where the value stays the same. Elsewhere it is the harmonic
  // mean of the slopes on both sides, which doesn't overshoot.
  auto between = [](float a, float b) { return a * b > 0 ? 2 * a * b / (a + b) : 0; };
  // Slopes 1 and 3 give the tangent 1.5. The end keys have only one neighbour and stay flat.
  for (std::size_t i = 0; i < keys.size(); ++i)
    keys[i].inTangent = keys[i].outTangent =
        i == 0 || i + 1 == keys.size() ? 0 : between(slope(i - 1), slope(i));
  // The last and first keys are the same point of the loop, so they share a tangent made from the
  // last and first segments.
  if (loop && keys.size() > 2 && keys.front().value == keys.back().value) {
    float seam = between(slope(keys.size() - 2), slope(0));
    keys.front().outTangent = keys.back().inTangent = seam;
  }
}

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue) {
  float slope = (toValue - fromValue) / (toTime - fromTime);
  return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

Curve Curve::Ease(float fromTime, float fromValue, float toTime, float toValue) {
  return {{{fromTime, fromValue}, {toTime, toValue}}};
}

namespace {
/// Reads the numbers of a key: its time and value, and perhaps both tangents. Returns an empty list
/// if there is anything else.
std::vector<float> ReadKey(std::string_view text) {
  std::vector<float> numbers;
  for (std::size_t end; !text.empty(); text.remove_prefix(end)) {
    end = std::min(text.find(' '), text.size());
    std::string_view word = text.substr(0, end);
    double number = std::numeric_limits<double>::infinity();
    if (word != "inf" && !ReadNumber(word, number)) return {};
    numbers.push_back(static_cast<float>(number));
    // Skips a run of spaces. The clamp turns npos into the end of the text, as remove_prefix must
    // not go past it.
    end = std::min(text.find_first_not_of(' ', end), text.size());
  }
  return numbers;
}
}  // namespace

bool Value<Curve>::Read(std::string_view text, Curve& out, ReadContext&) {
  auto parts = SplitList(text);
  Curve curve;
  curve.loop = !parts.empty() && parts.back() == "loop";
  if (curve.loop) parts.pop_back();
  std::vector<std::vector<float>> written;
  for (auto part : parts) {
    const auto& key = written.emplace_back(ReadKey(part));
    if (key.size() != 2 && key.size() != 4) return false;
    // Equal times are allowed: they make the value jump.
    if (!curve.keys.empty() && key[0] < curve.keys.back().time) return false;
    curve.keys.push_back({key[0], key[1]});
  }
  // Must come before the loop below, because it overwrites the tangents of every key.
  curve.Smooth();
  for (std::size_t i = 0; i < written.size(); ++i)
    if (written[i].size() == 4) {
      curve.keys[i].inTangent = written[i][2];
      curve.keys[i].outTangent = written[i][3];
    }
  out = std::move(curve);
  return true;
}

std::string Value<Curve>::Print(const Curve& curve) {
  std::string text;
  for (const auto& key : curve.keys) {
    if (!text.empty()) text += ", ";
    text += PrintNumber(key.time) + ' ' + PrintNumber(key.value) + ' ' +
            PrintNumber(key.inTangent) + ' ' + PrintNumber(key.outTangent);
  }
  return curve.loop ? text + ", loop" : text;
}

}  // namespace engine
