#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>

#include "engine/core/math.h"

/// A seed for another generator. It follows from the seed of the running test (tests/main.cpp).
inline unsigned NextSeed() { return unsigned(engine::Random::Range(0, INT32_MAX)); }

/// How often a test kills the game: 15 times, or as often as the variable KILLS says.
inline int Kills() {
  const char* number = std::getenv("KILLS");
  return number ? std::atoi(number) : 15;
}

/// Starts a disabled test of this program in a process of its own, to be killed at any moment. Each
/// such process gets another seed. What it writes to file descriptor 3 goes to `output`.
inline pid_t StartVictim(const std::string& test, int output) {
  const std::string seed = std::to_string(NextSeed());
  pid_t child = fork();
  if (child != 0) return child;
  setenv("TEST_SEED", seed.c_str(), true);
  dup2(output, 3);
  for (int i = 4; i < 1024; ++i) close(i);
  if (!freopen("/dev/null", "w", stderr)) _exit(1);
  execl("/proc/self/exe", "tests", ("--gtest_filter=" + test).c_str(),
        "--gtest_also_run_disabled_tests", "--gtest_brief=1", nullptr);
  _exit(1);
}

/// Starts a victim, waits for its first output and then for up to `longest` microseconds, and kills
/// it. Returns false if it had ended by itself, as it does when it finds something wrong.
inline bool LiveUntilKilled(const std::string& test, unsigned longest) {
  int pipes[2];
  if (pipe(pipes) != 0) return false;
  const pid_t child = StartVictim(test, pipes[1]);
  close(pipes[1]);
  char sign;
  const bool lived = read(pipes[0], &sign, 1) == 1;
  usleep(NextSeed() % longest);
  ::kill(child, SIGKILL);
  int status;
  waitpid(child, &status, 0);
  close(pipes[0]);
  return lived && WTERMSIG(status) == SIGKILL;
}
