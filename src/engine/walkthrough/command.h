// The commands of walkthrough scripts. Each feature registers its own:
//
//   static const Command place("place", "X Y Z: puts the player there", [](const Words& words) {
//     ...
//     return "";                       // or the answer, as text
//   });
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

constexpr double FrameSeconds = 1.0 / 60;  // the length of a frame in a walkthrough

/// The arguments after a command's name; "quoted ones" may contain spaces. Reading a missing
/// argument, or a non-numeric one as a number, throws; the walkthrough then ends and reports the
/// line.
class Words {
 public:
  explicit Words(std::string_view line);

  std::size_t Count() const { return words_.size(); }
  std::string TakeFirst();
  const std::string& operator[](std::size_t index) const;
  /// The argument at the index, or `otherwise` if there is none.
  std::string Or(std::size_t index, std::string_view otherwise) const;
  float Number(std::size_t index) const;
  float NumberOr(std::size_t index, float otherwise) const;
  vec3 Point(std::size_t first) const;
  /// The arguments from `first` up to but not including `end`, joined by spaces.
  std::string Join(std::size_t first, std::size_t end) const;

 private:
  std::vector<std::string> words_;
};

/// A command of walkthrough scripts. It registers itself when it is constructed, so define it as a
/// global in a .cpp file.
struct Command {
  using Run = std::function<std::string(const Words&)>;
  Command(std::string name, std::string help, Run run);

  std::string name, help;
  Run run;
};

/// All registered commands, sorted by name.
std::vector<const Command*> AllCommands();
/// Runs a line such as `place 10 20 30` and returns the command's answer, which may be empty.
/// Throws if there is no such command, or if it fails.
std::string RunCommand(std::string_view line);

}  // namespace engine
