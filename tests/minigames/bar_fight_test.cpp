/*
 * Runs fights without a screen, either by fixed steps or by the lengths of frames, and compares
 * their outcome, mark, bar and progress. Where chance matters, a random sequence with a fixed seed
 * stays alive during the fights, so each run gives the same result.
 */
#include "minigames/bar_fight.h"

#include <gtest/gtest.h>

#include "engine/core/random_sequence.h"
#include "tests/minigames/somebody.h"

TEST(BarFight, AnAttentivePlayerWinsAndAnIdleOneRarelyDoes) {
  const engine::Random::Sequence fixedSeed(1);
  const BarFight::Rules rules{.bar = 0.25f, .mark = 0.15f, .markSpeed = 0.2f, .gain = 0.1f};
  constexpr int Fights = 60;
  int won = 0, wonByChance = 0;
  for (int fight = 0; fight < Fights; ++fight) {
    won += SimulatedPlayer().Wins(BarFight(rules), 60);
    // The button is held throughout every odd fight and never pressed in the even ones. Both kinds
    // together may win at most 14 of 60.
    BarFight unwatched(rules);
    while (!unwatched.IsOver()) unwatched.Step(fight % 2);
    wonByChance += unwatched.Won();
  }
  EXPECT_EQ(won, Fights);
  EXPECT_LT(wonByChance, Fights / 4);
}

TEST(BarFight, ResultDoesNotDependOnTheFrameRate) {
  for (const int rate : {30, 60, 144, 1000}) {
    const engine::Random::Sequence fixedSeed(2);
    BarFight fight({.markSpeed = 0.5f, .gain = 0.1f, .loss = 0.1f});
    for (int frame = 0; frame < rate; ++frame) fight.Pass(1.0f / rate, true);
    // The same seed gives the mark the same path, so one second of plain steps is the measure for
    // every frame rate.
    const float expected = [] {
      const engine::Random::Sequence sameAgain(2);
      BarFight steps({.markSpeed = 0.5f, .gain = 0.1f, .loss = 0.1f});
      for (int step = 0; step < BarFight::StepsASecond; ++step) steps.Step(true);
      return steps.Mark();
    }();
    EXPECT_NEAR(fight.Mark(), expected, 0.01f) << rate;
  }
}

TEST(BarFight, ShortPressBetweenTwoSimulationStepsStillMovesTheBar) {
  const BarFight::Rules still{.markSpeed = 0};
  BarFight pressed(still), untouched(still);
  for (int frame = 0; frame < 200; ++frame) {
    pressed.Pass(0.002f, frame % 8 == 1);  // a fixed step takes 8 to 9 frames
    untouched.Pass(0.002f, false);
  }
  EXPECT_GT(pressed.Bar(), untouched.Bar());
}

TEST(BarFight, FightGoesOnWithoutProgressIfTheRulesForbidLosing) {
  BarFight lesson({.gain = 0, .canBeLost = false});
  // The loop needs its own limit, because this fight never ends by itself.
  for (int step = 0; step < 2000; ++step) lesson.Step(false);
  EXPECT_EQ(lesson.Progress(), 0);
  EXPECT_FALSE(lesson.IsOver());
}
