/*
 * Turns attribute text into values and back, and keeps track of errors and postponed references
 * while a file is read. ReadContext holds the source text and a current offset, from which Problem
 * works out the line to log. Links queued with Later run in LinkAll, so they can refer to objects
 * that are read after them. The Read functions return false on bad text and leave the reporting to
 * their caller; FindByPath looks for a target from the nearest objects outwards.
 */
#include "engine/core/values.h"

#include <charconv>

#include "engine/core/layers.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/scene.h"

namespace engine {

void ReadContext::Problem(const std::string& message) {
  ++problems_;
  auto end = std::min<std::size_t>(source_.size(), std::max<std::ptrdiff_t>(offset_, 0));
  auto line = 1 + std::count(source_.begin(), source_.begin() + end, '\n');
  Log::Error(file_, ":", line, ": ", message);
}

pugi::xml_node ReadContext::Parse(pugi::xml_document& document) {
  auto result = document.load_buffer(source_.data(), source_.size());
  if (result && document.document_element()) return document.document_element();
  // Set before Problem is called, since that derives the line from it.
  offset_ = result.offset;
  Problem(result ? "there is nothing in it" : result.description());
  return {};
}

void ReadContext::Later(std::function<void()> link) {
  later_.emplace_back(offset_, std::move(link));
}

void ReadContext::LinkAll() {
  for (auto& [offset, link] : later_) {
    // Restores the place where the link was queued, so that a problem it reports gets that line
    // and not the last one read.
    offset_ = offset;
    link();
  }
  later_.clear();
}

namespace {
std::string_view Trimmed(std::string_view text) {
  auto space = [](char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; };
  while (!text.empty() && space(text.front())) text.remove_prefix(1);
  while (!text.empty() && space(text.back())) text.remove_suffix(1);
  return text;
}
}  // namespace

bool ReadNumber(std::string_view text, double& out) {
  text = Trimmed(text);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
  // The whole text must be used up, which refuses "1.5m", and isfinite refuses "inf" and "nan",
  // which from_chars accepts. `out` may have been changed even if the result is false.
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(out);
}

bool ReadNumbers(std::string_view text, float* out, int count) {
  text = Trimmed(text);
  // Exactly `count` numbers are accepted: with too few, an empty piece fails in ReadNumber, and
  // with too many, text is left over at the end. Numbers read before a failure stay in `out`.
  for (int i = 0; i < count; ++i) {
    auto end = std::min(text.find(' '), text.size());
    double number;
    if (!ReadNumber(text.substr(0, end), number)) return false;
    out[i] = static_cast<float>(number);
    text = Trimmed(text.substr(end));
  }
  return text.empty();
}

std::string PrintNumber(double number) {
  char buffer[32];
  // A float prints as the shortest text that reads back as the same float.
  auto shorter = static_cast<float>(number);
  // The float 0.1 widened to double would print as 0.10000000149011612; printed as a float it is
  // "0.1".
  auto result = static_cast<double>(shorter) == number
                    ? std::to_chars(buffer, buffer + sizeof buffer, shorter)
                    : std::to_chars(buffer, buffer + sizeof buffer, number);
  return {buffer, result.ptr};
}

std::vector<std::string_view> SplitList(std::string_view text) {
  std::vector<std::string_view> parts;
  // "a, b" gives "a" and "b", "a,,b" has an empty part in the middle, and a comma at the very end
  // adds nothing. The parts are views into `text`, which must outlive them.
  while (!Trimmed(text).empty()) {
    auto end = std::min(text.find(','), text.size());
    parts.push_back(Trimmed(text.substr(0, end)));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

bool ReadColor(std::string_view text, Color& out) {
  text = Trimmed(text);
  if (text.empty() || text[0] != '#') {
    float channels[4] = {1, 1, 1, 1};
    // For "1 0 0" the attempt at four numbers fails before it touches the last channel, so the
    // attempt at three leaves alpha at 1.
    if (!ReadNumbers(text, channels, 4) && !ReadNumbers(text, channels, 3)) return false;
    out = {channels[0], channels[1], channels[2], channels[3]};
    return true;
  }
  text.remove_prefix(1);
  std::uint32_t bits = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Six digits get an opaque alpha: "#FF8000" becomes FF8000FF, and its green is 0x80 / 255, about
  // 0.5. Other lengths are refused, even if leading zeros let the value fit.
  if (text.size() == 6)
    bits = bits << 8 | 255;
  else if (text.size() != 8)
    return false;
  auto channel = [&](int shift) { return static_cast<float>(bits >> shift & 255) / 255.0f; };
  out = {channel(24), channel(16), channel(8), channel(0)};
  return true;
}

bool ReadLayers(std::string_view text, std::uint32_t& out) {
  LayerMask mask = 0;
  for (auto name : SplitList(text)) {
    int layer = Layer::Find(name);
    // One unknown name fails the whole list and leaves `out` unchanged. An empty list succeeds
    // with a mask of 0.
    if (layer < 0) return false;
    mask |= Layer::Mask(layer);
  }
  out = mask;
  return true;
}

// The order decides between equal names: the object itself, what is below it, its whole tree, the
// tree's root, and last the scene's other roots.
Object* FindByPath(Object& from, std::string_view path) {
  if (path == ".") return &from;
  if (Object* below = from.Find(path)) return below;
  Object& root = from.Root();
  if (Object* inTree = root.Find(path)) return inTree;
  if (root.Name() == path) return &root;
  // A prototype's search ends with its own tree and doesn't go on to a scene.
  if (root.IsPrototype()) return nullptr;
  auto end = path.find('/');
  // "Gameplay/readOuts" splits at 8: the root "Gameplay" is asked for "readOuts". The first root
  // with that name settles the result, even if it has no such object.
  for (Object* other : root.GetScene().Roots())
    if (other->Name() == path.substr(0, end))
      return end == path.npos ? other : other->Find(path.substr(end + 1));
  return nullptr;
}

}  // namespace engine
