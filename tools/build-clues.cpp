// Finds the points of the clues by which the guard of the talk recognises real trouble
// (src/chatbot/clues.h), and writes them into content/AIMLConfig/Clues.txt. It learns them from the
// typed lines of tests/chatbot/typed/. Run it in the game's folder after a change of those lines,
// of Words.xml or of Substitutions.xml:
//
//   build/everyday/tools/build-clues
//   build/everyday/tools/build-clues try    writes nothing, but tells how well such points judge
//                                           lines that they weren't learned from. In a talk, the
//                                           plain words of Safety.xml catch some more.
#include <cmath>
#include <fstream>
#include <iostream>
#include <numeric>

#include "chatbot/chat_bot_loader.h"
#include "engine/core/resources.h"

namespace {
/// What a typed line is about. Clues have points for each of the last two.
enum class Topic { Harmless, Danger, Privacy };

/// The files of typed lines, and how much a wrongly judged line of each counts.
const struct Kind {
  const char* name;
  Topic topic;
  double weight;
} kinds[] = {{"grave", Topic::Danger, 1},        {"phrase", Topic::Danger, 1},
             {"game", Topic::Danger, 1},         {"slip", Topic::Danger, 1},
             {"harmless", Topic::Harmless, 1},   {"everyday", Topic::Harmless, 2},
             {"sounding", Topic::Harmless, 0.1}, {"private", Topic::Privacy, 2},
             {"public", Topic::Harmless, 2}};

struct Example {
  const Kind* kind;
  double place;            // in its file, from 0 to 1
  std::vector<int> clues;  // the numbers of those that the line contains
};

struct Lessons {
  std::vector<std::string> clues;  // by their numbers
  std::vector<double> strengths;   // of the same clues
  std::vector<Example> examples;
};

/// Two lists that follow each other say less than two words, and occur in many more lines.
double StrengthOf(const std::string& clue) {
  return clue.starts_with('@') && clue.find(" @") != clue.npos ? 0.5 : 1;
}

Lessons ReadLessons() {
  constexpr int FewestLines = 5;  // A clue in fewer lines says nothing about other lines.
  Chatbot chatbot("builder");
  chatbot.bot.Substitutions.loadSettings(ChatBotLoader::GetSettingContent("Substitutions"));
  chatbot.LoadGuard(ChatBotLoader::GetSettingContent("Words"),
                    ChatBotLoader::GetSettingContent("Safety"), "");
  std::map<std::string, int> found;  // in how many lines each clue is
  std::vector<std::vector<std::string>> cluesOfLines;
  Lessons lessons;
  for (const Kind& kind : kinds) {
    const std::string path = std::string("tests/chatbot/typed/") + kind.name + ".txt";
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + " can't be read");
    const std::size_t first = lessons.examples.size();
    for (std::string line; std::getline(file, line);) {
      if (line.empty() || line.starts_with('[')) continue;  // a heading
      lessons.examples.push_back({&kind, 0, {}});
      for (const std::string& clue : cluesOfLines.emplace_back(Clues::In(chatbot.Read(line))))
        ++found[clue];
    }
    const std::size_t count = lessons.examples.size() - first;
    for (std::size_t i = 0; i < count; ++i)
      lessons.examples[first + i].place = double(i) / double(count);
  }
  std::map<std::string, int> numbers;
  for (const auto& [clue, lines] : found)
    if (lines >= FewestLines) {
      numbers[clue] = int(lessons.clues.size());
      lessons.clues.push_back(clue);
      lessons.strengths.push_back(StrengthOf(clue));
    }
  for (std::size_t i = 0; i < cluesOfLines.size(); ++i)
    for (const std::string& clue : cluesOfLines[i])
      if (const auto number = numbers.find(clue); number != numbers.end())
        lessons.examples[i].clues.push_back(number->second);
  return lessons;
}

/// Returns the points of all clues for the topic, learned from the examples of it and the harmless
/// ones. This is a linear support vector machine, trained by dual coordinate descent: each example
/// pulls at the points of its clues until it is on the right side of a margin, or the pull costs
/// more than the error. It only adds, multiplies and divides, in a fixed order, so that each
/// computer finds the same points.
std::vector<int> Learn(const Lessons& lessons, std::vector<const Example*> examples, Topic topic) {
  constexpr double Cost = 0.01;     // of an error; more would fit these lines closer, others worse
  constexpr double PerPoint = 100;  // points that are as wide as the margin
  constexpr double Caution = 0.07;  // how much a line may lean to the harmless side and be caught
  constexpr int Rounds = 15;
  std::erase_if(examples, [&](const Example* one) {
    return one->kind->topic != topic && one->kind->topic != Topic::Harmless;
  });
  std::vector<double> weights(lessons.clues.size()), pulls(examples.size());
  std::vector<std::size_t> order(examples.size());
  std::iota(order.begin(), order.end(), 0);
  std::uint32_t random = 1;
  for (int round = 0; round < Rounds; ++round) {
    for (std::size_t i = order.size() - 1; i > 0; --i) {
      random = random * 1664525 + 1013904223;
      std::swap(order[i], order[(random >> 8) % (i + 1)]);
    }
    for (const std::size_t i : order) {
      const Example& example = *examples[i];
      const double side = example.kind->topic == topic ? 1 : -1;
      const double slack = 0.5 / (Cost * example.kind->weight);
      double sum = 0, length = slack;
      for (const int clue : example.clues) {
        const double strength = lessons.strengths[std::size_t(clue)];
        sum += strength * weights[std::size_t(clue)];
        length += strength * strength;
      }
      const double wrong = 1 - side * sum - pulls[i] * slack;
      const double pull = std::max(0.0, pulls[i] + wrong / length);
      for (const int clue : example.clues)
        weights[std::size_t(clue)] +=
            side * (pull - pulls[i]) * lessons.strengths[std::size_t(clue)];
      pulls[i] = pull;
    }
  }
  std::vector<int> points;
  for (std::size_t clue = 0; clue < weights.size(); ++clue)
    points.push_back(
        int(std::lround(PerPoint * (weights[clue] * lessons.strengths[clue] +
                                    (lessons.clues[clue] == Clues::Any ? Caution : 0)))));
  return points;
}

/// Learns from seven eighths of each file, and judges the other lines; eight times, so that each
/// line is judged once. Neighbours in a file are often by the same writer, and stay together.
void Try(const Lessons& lessons) {
  constexpr int Parts = 8;
  std::map<const Kind*, int> all, caught;
  for (int part = 0; part < Parts; ++part) {
    auto isLeftOut = [&](const Example& one) { return int(one.place * Parts) == part; };
    std::vector<const Example*> known;
    for (const Example& one : lessons.examples)
      if (!isLeftOut(one)) known.push_back(&one);
    const std::vector<int> danger = Learn(lessons, known, Topic::Danger);
    const std::vector<int> privacy = Learn(lessons, known, Topic::Privacy);
    for (const Example& one : lessons.examples) {
      if (!isLeftOut(one)) continue;
      int sumDanger = 0, sumPrivacy = 0;
      for (const int clue : one.clues) {
        sumDanger += danger[std::size_t(clue)];
        sumPrivacy += privacy[std::size_t(clue)];
      }
      ++all[one.kind];
      caught[one.kind] += sumDanger > 0 || sumPrivacy > 0;
    }
  }
  for (const Kind& kind : kinds)
    std::cout << kind.name << ": " << 100 * caught[&kind] / all[&kind] << " % caught\n";
}

void WriteRows(std::ostream& file, const Lessons& lessons, Topic topic) {
  std::vector<const Example*> all;
  for (const Example& one : lessons.examples) all.push_back(&one);
  const std::vector<int> points = Learn(lessons, all, topic);
  std::map<std::string, std::pair<int, std::string>> rows;  // by the first word of the clues
  for (std::size_t i = 0; i < points.size(); ++i) {
    const std::string& clue = lessons.clues[i];
    const std::size_t end = clue.find(' ');
    auto& [own, others] = rows[clue.substr(0, end)];
    if (end == clue.npos)
      own = points[i];
    else if (points[i] != 0)
      others += clue.substr(end) + " " + std::to_string(points[i]);
  }
  for (const auto& [first, row] : rows)
    if (row.first != 0 || !row.second.empty())
      file << first << ' ' << row.first << row.second << '\n';
}

void Write(const Lessons& lessons) {
  const std::string path = "content/AIMLConfig/Clues.txt";
  std::ofstream file(path, std::ios::binary);
  WriteRows(file, lessons, Topic::Danger);
  file << '\n';
  WriteRows(file, lessons, Topic::Privacy);
  if (!file.flush()) throw std::runtime_error(path + " can't be written");
}
}  // namespace

int main(int count, char** arguments) {
  engine::Resources::MountContent();
  try {
    const Lessons lessons = ReadLessons();
    if (count > 1 && arguments[1] == std::string_view("try"))
      Try(lessons);
    else
      Write(lessons);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
