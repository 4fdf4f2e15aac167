// What a walkthrough can do and ask, by name. Every part of the game adds its own:
//
//   static const Command place("place", "X Y Z: puts the player there", [](const Words& words) {
//     ...
//     return "";                       // or what was asked for, as text
//   });
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

constexpr double FrameSeconds = 1.0 / 60;  // of a walkthrough

/// The words after a command's name; "quoted ones" may hold spaces. Reading one that is missing or
/// no number throws, which ends the walkthrough with its line.
class Words {
 public:
  explicit Words(std::string_view line);

  std::size_t Count() const { return words_.size(); }
  std::string TakeFirst();
  const std::string& operator[](std::size_t index) const;
  /// The word, or this if there is none.
  std::string Or(std::size_t index, std::string_view otherwise) const;
  float Number(std::size_t index) const;
  float NumberOr(std::size_t index, float otherwise) const;
  vec3 Point(std::size_t first) const;
  /// The words of a range, joined by spaces.
  std::string Join(std::size_t first, std::size_t end) const;

 private:
  std::vector<std::string> words_;
};

/// Adds itself to the list when it is made; meant for globals in a .cpp.
struct Command {
  using Run = std::function<std::string(const Words&)>;
  Command(std::string name, std::string help, Run run);

  std::string name, help;
  Run run;
};

/// In the order of their names.
std::vector<const Command*> AllCommands();
/// Runs a line such as `place 10 20 30`. Throws if there is no such command.
std::string RunCommand(std::string_view line);

}  // namespace engine
