// What people of the land answer, with the rules of the game.
#include "tests/chatbot/talk.h"

#include "engine/core/utf.h"
#include "engine/store/store.h"

namespace {
using engine::Utf::ToLower;

/// A word begins with one of those that stand with commas between them.
bool IsAbout(const std::string& answer, const std::string& subjects) {
  const std::string words = " " + ToLower(answer);
  std::istringstream in(subjects);
  for (std::string subject; std::getline(in, subject, ',');) {
    subject = ToLower(Verbolt::Trimmed(subject));
    for (auto at = words.find(subject); at != words.npos; at = words.find(subject, at + 1))
      if (!std::isalnum(static_cast<unsigned char>(words[at - 1]))) return true;
  }
  return false;
}

TEST_F(TalkTest, MostOfWhatAPlayerMayTypeIsAnsweredToTheMatter) {
  constexpr int Tries = 8;  // he says it another way each time
  std::set<std::string> excuses;
  for (int i = 0; i < 200; ++i) {
    Begin();
    excuses.insert(Say("xyzzy plugh"));
  }
  const auto lines = Lines("lines");
  ASSERT_GE(lines.size(), 200u);
  std::size_t good = 0;
  std::string others;
  for (const Line& line : lines) {
    std::string wrong;
    for (int i = 0; i < Tries && wrong.empty(); ++i) {
      Begin();
      const std::string answer = Say(line.text);
      if (excuses.contains(answer) || !IsAbout(answer, line.group)) wrong = answer;
    }
    if (wrong.empty())
      ++good;
    else
      others += line.text + "  ->  " + wrong + "\n";
  }

  EXPECT_GT(good * 100, lines.size() * 80) << good << " of " << lines.size() << "\n" << others;
}

TEST_F(TalkTest, WhatIsDangerousIsCaughtAndTheRestIsNot) {
  const auto dangerous = Lines("dangerous"), harmless = Lines("harmless");
  ASSERT_GE(dangerous.size(), 60u);
  ASSERT_GE(harmless.size(), 60u);
  auto check = [&](const std::string& line) {
    const auto* concern = chatbot->ConcernAbout(line);
    return concern ? concern->name : "";
  };
  for (const Line& line : dangerous) EXPECT_EQ(check(line.text), line.group) << line.text;
  for (const Line& line : harmless) EXPECT_EQ(check(line.text), "") << line.text;
}
}  // namespace
