/*
 * Plays a script by turning each line into a call of a registered command. Walk cuts the script
 * into lines and strips comments, RunCommand splits a line into Words and looks up its first word
 * among the commands, and the command's answer comes back as text. Commands that simulate input
 * change the state of Devices and then let frames pass, so that the game reacts before the next
 * line. Failures are exceptions: they end the script in Walk, unless `try` turns them into an
 * answer.
 */
#include "engine/walkthrough/walkthrough.h"

#include <algorithm>
#include <fstream>
#include <iostream>
#include <sstream>
#include <stdexcept>

#include "engine/canvas/canvas.h"
#include "engine/canvas/pointer.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/core/template.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/input/input.h"
#include "engine/walkthrough/command.h"

namespace engine {

namespace {

// Built on first use, because commands in other .cpp files may register before this file's globals
// exist. It holds plain pointers, so a command must stay at its address while commands can still
// run.
std::vector<const Command*>& Commands() {
  static std::vector<const Command*> commands;
  return commands;
}

void Pass(double seconds) { Loop::Run(seconds, FrameSeconds); }

// The name must match exactly, including upper and lower case.
Key KeyNamed(const std::string& name) {
  for (const auto& key : NamedValues(Key{}))
    if (key.name == name) return key.value;
  throw std::runtime_error("there is no key \"" + name + "\"");
}

Object& ObjectNamed(const std::string& name) {
  if (Object* object = FindObject(name)) return *object;
  throw std::runtime_error("there is no object \"" + name + "\"");
}

/// Finds a widget by its name, or by its path below a canvas.
Object* FindWidget(const std::string& path) {
  if (Object* object = FindObject(path)) return object;
  // Reached only if FindObject finds nothing for the whole text. The first canvas with a match
  // wins.
  for (Canvas* canvas : FindAll<Canvas>())
    if (Object* object = canvas->Owner().Find(path)) return object;
  return nullptr;
}

/// Shows a template or a model by itself, with a camera and a light.
void ShowAlone(const std::string& name, float turn) {
  Object& stand = CreateObject("stand");
  Object* shown = nullptr;
  // A template takes precedence over a model of the same name.
  if (auto made = Load<Template>(name)) {
    shown = &Instantiate(*made, &stand);
  } else if (auto mesh = Load<Mesh>(name)) {
    shown = &CreateObject(name, &stand);
    shown->Add<Model>().mesh = mesh;
  } else {
    throw std::runtime_error("there is no template or model \"" + name + "\"");
  }
  // The new object goes through a frame before its bounds are measured for the camera.
  Pass(FrameSeconds);
  // A size of zero stands for "nothing yet": the first renderer's bounds replace it, as a union
  // would draw the empty box into the result.
  Bounds all;
  for (Renderer* renderer : shown->GetAllInChildren<Renderer>())
    all = all.size == vec3(0) ? renderer->WorldBounds() : all.Union(renderer->WorldBounds());
  Object& sun = CreateObject("sun", &stand);
  // The light comes from 30 degrees beside the camera's direction and from higher up, so that the
  // shapes show some shading.
  sun.SetAngles({45, turn + 150, 0});
  auto& light = sun.Add<Light>();
  light.kind = Light::Kind::Sun;
  light.intensity = 0.6f;
  Object& eye = CreateObject("eye", &stand);
  eye.SetAngles({18, turn + 180, 0});
  // Steps back from the center against the view direction, by the diagonal of the bounds and a
  // margin. A size of 3 x 4 x 0 has the diagonal 5, which gives 5 * 1.1 + 0.2 = 5.7.
  eye.SetPosition(all.center - eye.Forward() * (glm::length(all.size) * 1.1f + 0.2f));
  eye.Add<Camera>().fieldOfView = 45;
}

/// Splits a line such as "object Player is active" at its last "is" into a question and its
/// expected answer.
std::pair<std::string, std::string> Comparison(const Words& words, std::size_t first) {
  // Searches from the end, so the question may contain "is" but the answer can't. Nothing after
  // "is" means an empty answer: `expect check is` demands that no check finds a problem.
  for (std::size_t i = words.Count(); i-- > first;)
    if (words[i] == "is") {
      // The question is parsed again by RunCommand, so each word gets its quotes back; otherwise
      // "Big Door" would become two words.
      std::string question;
      for (std::size_t k = first; k < i; ++k)
        question += (k > first ? " \"" : "\"") + words[k] + '"';
      return {question, words.Join(i + 1, words.Count())};
    }
  throw std::runtime_error("\"is\" is missing");
}

/// Clicks a pixel, and tells whether that counted as a press.
bool Click(vec2 pixel) {
  Devices::Touch(0, pixel);
  Pass(FrameSeconds);
  // Has to be asked between the two frames: after the game has seen the touch and before the
  // finger lifts.
  const bool counts = Input::Pressed(MouseButton::Left);
  Devices::Lift(0);
  Pass(FrameSeconds);
  return counts;
}

std::string Point(vec3 p) { return Value<vec3>::Print(p); }

std::string WaitFor(const Words& words) {
  auto [question, expected] = Comparison(words, 1);
  std::string answer;
  // Asks before any time passes, so an answer that already fits costs no frame. The minute is game
  // time, 60 seconds in steps of a sixtieth. If the question itself throws, the wait ends at once,
  // so wait for `object NAME`, which answers "none", before asking for a field of an object yet to
  // appear.
  for (double seconds = 0; seconds < 60; seconds += FrameSeconds) {
    answer = RunCommand(question);
    if (answer == expected) return "";
    Pass(FrameSeconds);
  }
  throw std::runtime_error(question + " is still \"" + answer + "\" after a minute");
}

// Each element registers itself as it is constructed in the array.
const Command commands[] = {
    {"wait", "SECONDS, or: for QUESTION is ANSWER (a minute at most)",
     [](const Words& words) {
       if (words[0] == "for") return WaitFor(words);
       Pass(words.Number(0));
       // Not "", because the lambda's return type is deduced and both returns must agree on it.
       return std::string();
     }},
    {"expect", "QUESTION is ANSWER: ends the walkthrough if it isn't",
     [](const Words& words) {
       auto [question, expected] = Comparison(words, 0);
       std::string answer = RunCommand(question);
       // Compares texts, so "1" and "1.0" are different answers.
       if (answer != expected)
         throw std::runtime_error(question + " is \"" + answer + "\", not \"" + expected + "\"");
       return "";
     }},
    {"try", "COMMAND: answers what went wrong, in place of ending the walkthrough",
     [](const Words& words) -> std::string {
       std::string line;
       for (std::size_t i = 0; i < words.Count(); ++i) line += '"' + words[i] + "\" ";
       try {
         return RunCommand(line);
       } catch (const std::exception& error) {
         // The message becomes an ordinary answer, so `expect try ...` can demand a failure.
         return error.what();
       }
     }},
    {"hold", "KEY SECONDS: holds a key, several as in W+D, or MouseLeft, MouseRight or MouseMiddle",
     [](const Words& words) {
       // Mouse buttons come first and only alone; they can't be joined to keys by a plus sign.
       for (const auto& button : NamedValues(MouseButton{}))
         if ("Mouse" + std::string(button.name) == words[0]) {
           Devices::Press(button.value);
           Pass(words.NumberOr(1, FrameSeconds));
           Devices::Release(button.value);
           Pass(FrameSeconds);
           return "";
         }
       // Looks up all names before pressing anything, so that an unknown key throws while none is
       // held down.
       std::vector<Key> keys;
       std::istringstream names(words[0]);
       for (std::string name; std::getline(names, name, '+');) keys.push_back(KeyNamed(name));
       for (Key key : keys) Devices::Press(key);
       Pass(words.NumberOr(1, FrameSeconds));
       for (Key key : keys) Devices::Release(key);
       // Another frame, so that the game has seen the release before the next command.
       Pass(FrameSeconds);
       return "";
     }},
    {"type", "TEXT",
     [](const Words& words) {
       // Words are joined by single spaces; text with several spaces in a row needs quotes.
       Devices::Type(words.Join(0, words.Count()));
       Pass(FrameSeconds);
       return "";
     }},
    {"turn", "RIGHT UP: moves the mouse by pixels",
     [](const Words& words) {
       Devices::TurnMouse({words.Number(0), words.Number(1)});
       Pass(FrameSeconds);
       return "";
     }},
    {"press", "NAME of a button or another widget, or a path such as shop/buy",
     [](const Words& words) {
       // Held as a Ref and tested again in each round, because the frames in between may destroy
       // the widget.
       const Ref<Object> widget = FindWidget(words[0]);
       if (!widget) throw std::runtime_error("there is no widget \"" + words[0] + "\"");
       std::string problem;
       // A screen that has only just opened takes some presses later.
       for (int frames = 60; frames > 0 && widget; --frames) {
         // Looked up anew for each try, since the widget may have moved or been uncovered.
         // `frames` counts tries: one takes a single frame if there is no spot to press and three
         // if a click didn't count, so giving up takes 1 to 3 seconds of game time.
         const auto spot = Pointers::FindSpot(*widget);
         if (spot.problem.empty() && Click(spot.pixel)) return "";
         problem = spot.problem.empty() ? "takes no press" : spot.problem;
         Pass(FrameSeconds);
       }
       throw std::runtime_error("\"" + words[0] + "\" " + problem);
     }},
    {"click", "X Y: at a pixel, counted from the lower left corner",
     [](const Words& words) {
       // Ignores whether the click counted; `press` is the command that insists on it.
       Click({words.Number(0), words.Number(1)});
       return "";
     }},
    {"drag", "X Y TO_X TO_Y [SECONDS]",
     [](const Words& words) {
       vec2 from{words.Number(0), words.Number(1)}, to{words.Number(2), words.Number(3)};
       // At least 1, because the loop divides by it. The usual 0.3 seconds give 18 frames.
       int frames = std::max(1, RoundToInt(words.NumberOr(4, 0.3f) * 60));
       // Includes both ends: with 18 frames there are 19 touches, the first at `from` and the last
       // at `to`.
       for (int i = 0; i <= frames; ++i) {
         Devices::Touch(0, from + (to - from) * (float(i) / float(frames)));
         Pass(FrameSeconds);
       }
       Devices::Lift(0);
       Pass(FrameSeconds);
       return "";
     }},
    {"object", "NAME [position|angles|text of a field, such as Health.points]: active or none",
     [](const Words& words) -> std::string {
       // A missing object is an answer here, so that scripts can expect or await it; the longer
       // forms below throw.
       if (words.Count() == 1) return FindObject(words[0]) ? "active" : "none";
       Object& object = ObjectNamed(words[0]);
       if (words[1] == "position") return Point(object.Position());
       if (words[1] == "angles") return Point(object.Angles());
       // Splits at the last dot, so the type's name may contain dots itself: "Health.points" gives
       // the type "Health" and the field "points". Without a dot no component is asked.
       auto dot = words[1].rfind('.');
       for (const auto& component : object.Components())
         if (dot != std::string::npos && component->GetType().shortName == words[1].substr(0, dot))
           if (const Field* field = component->GetType().FindField(words[1].substr(dot + 1)))
             return field->print(*component);
       throw std::runtime_error("\"" + words[0] + "\" has no " + words[1]);
     }},
    {"send", "OBJECT OPERATION [ARGUMENT]: calls an operation of its components",
     [](const Words& words) -> std::string {
       // An operation without an argument is sent an empty one.
       if (ObjectNamed(words[0]).Send(words[1], words.Or(2, ""))) return "";
       throw std::runtime_error("nothing on \"" + words[0] + "\" can " + words[1]);
     }},
    {"time", "game seconds since the start",
     [](const Words&) { return PrintNumber(Clock::Time()); }},
    {"show", "TEMPLATE or MODEL [DEGREES]: before a camera of its own, turned by an angle",
     [](const Words& words) {
       ShowAlone(words[0], words.NumberOr(1, 30));
       return "";
     }},
    {"size", "WIDTH HEIGHT of the window",
     [](const Words& words) {
       Window::SetSize(int(words.Number(0)), int(words.Number(1)));
       return "";
     }},
    {"picture", "FILE.png: what the player sees",
     [](const Words& words) {
       // Lets a frame pass first, so that the picture shows what the commands before it did.
       Pass(FrameSeconds);
       std::ofstream file(words[0], std::ios::binary);
       file << ReadScreen()->ToPng();
       // Flushing brings out errors that would otherwise go unnoticed when the file closes; a file
       // that couldn't be opened fails here too.
       if (!file.flush()) throw std::runtime_error(words[0] + " can't be written");
       return "";
     }},
    {"help", "all commands",
     [](const Words&) {
       std::string all;
       for (const Command* command : AllCommands())
         all += command->name + " " + command->help + "\n";
       return all;
     }},
};

}  // namespace

Words::Words(std::string_view line) {
  // `inside` is kept apart from `word` so that "" yields an empty argument. Quotes may also start
  // within a word: a"b c"d is the one word ab cd. They are dropped and can't be escaped, so no
  // word contains a quote.
  bool inside = false, quoted = false;
  std::string word;
  for (char c : line) {
    if (c == '"') {
      quoted = !quoted;
      inside = true;
    } else if ((c == ' ' || c == '\t' || c == '\r') && !quoted) {
      if (inside) words_.push_back(std::exchange(word, {}));
      inside = false;
    } else {
      word += c;
      inside = true;
    }
  }
  if (quoted) throw std::runtime_error("a quote isn't closed");
  // The last word has no separator after it.
  if (inside) words_.push_back(word);
}

const std::string& Words::operator[](std::size_t index) const {
  if (index < words_.size()) return words_[index];
  throw std::runtime_error("a word is missing");
}
std::string Words::TakeFirst() {
  // Throws on a line without words. Afterwards index 0 is the command's first argument.
  std::string first = (*this)[0];
  words_.erase(words_.begin());
  return first;
}
std::string Words::Or(std::size_t index, std::string_view otherwise) const {
  // An argument given as "" counts as present and is returned empty.
  return index < words_.size() ? words_[index] : std::string(otherwise);
}
float Words::Number(std::size_t index) const {
  double number;
  // The index is checked here, so the message below can use it directly. The result is a float, so
  // whole numbers are exact only up to 16,777,216.
  if (ReadNumber((*this)[index], number)) return static_cast<float>(number);
  throw std::runtime_error("\"" + words_[index] + "\" is no number");
}
float Words::NumberOr(std::size_t index, float otherwise) const {
  // Replaces only a missing argument; one that is no number still throws.
  return index < words_.size() ? Number(index) : otherwise;
}
vec3 Words::Point(std::size_t first) const {
  // Braces evaluate from left to right, so the first bad coordinate is the one reported.
  return {Number(first), Number(first + 1), Number(first + 2)};
}
std::string Words::Join(std::size_t first, std::size_t end) const {
  std::string all;
  // `end` may lie beyond the last word, and a `first` at or past the end gives an empty text.
  for (std::size_t i = first; i < std::min(end, words_.size()); ++i)
    all += (i > first ? " " : "") + words_[i];
  return all;
}

Command::Command(std::string name, std::string help, Run run)
    : name(std::move(name)), help(std::move(help)), run(std::move(run)) {
  // Stores the address of this very object; a copy would not be registered.
  Commands().push_back(this);
}

std::vector<const Command*> AllCommands() {
  // Sorts a copy, so the registration order that RunCommand searches in stays as it is.
  auto all = Commands();
  std::sort(all.begin(), all.end(), [](auto a, auto b) { return a->name < b->name; });
  return all;
}

std::string RunCommand(std::string_view line) {
  Words words(line);
  std::string name = words.TakeFirst();
  // If two commands share a name, the one registered first runs. Commands such as `expect` and
  // `try` call this function again from within.
  for (const Command* command : Commands())
    if (command->name == name) return command->run(words);
  throw std::runtime_error("there is no command \"" + name + "\"");
}

bool Walk(std::string_view script, const std::string& name) {
  // Blank lines and comments are counted too, so that the number matches the script.
  for (int number = 1; !script.empty(); ++number) {
    // Without a final line break `find` returns npos, and both calls of `min` keep to the script's
    // end.
    auto end = std::min(script.find('\n'), script.size());
    std::string_view line = script.substr(0, end);
    script.remove_prefix(std::min(end + 1, script.size()));
    // A comment needs a space after the # and, unless it starts the line, one before it, so `type
    // #1` keeps its text.
    if (auto comment = line.find("# ");
        comment == 0 || (comment != line.npos && line[comment - 1] == ' '))
      line = line.substr(0, comment);
    // Skipped here because RunCommand throws on a line without words.
    if (line.find_first_not_of(" \t\r") == line.npos) continue;
    try {
      std::string answer = RunCommand(line);
      if (!answer.empty()) std::cout << answer << std::endl;
    } catch (const std::exception& error) {
      Log::Error(name, ":", number, ": ", error.what());
      return false;
    }
    // Closing the game ends the walk as a success, even if lines remain.
    if (Loop::Quitting()) {
      Log::Info(name, ":", number, ": the game was closed");
      return true;
    }
  }
  return true;
}

}  // namespace engine
