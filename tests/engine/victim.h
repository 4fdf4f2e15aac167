// Helpers for tests that kill the game while it saves, to check what is left on the disk. The
// killed process is called the victim.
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

/// How often a test kills the game: 15 times, or the number in the environment variable KILLS.
inline int Kills() {
  const char* number = std::getenv("KILLS");
  return number ? std::atoi(number) : 15;
}

/// Starts a disabled test of this program in a new process, which the caller can kill at any
/// moment. Each process gets a different seed. Its file descriptor 3 is `output`.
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

/// Starts a victim, waits for its first output and then for a random time of up to
/// `maxMicroseconds`, and kills it. Returns false if the victim had ended before, as it does when
/// one of its checks fails.
inline bool LiveUntilKilled(const std::string& test, unsigned maxMicroseconds) {
  int pipes[2];
  if (pipe(pipes) != 0) return false;
  const pid_t child = StartVictim(test, pipes[1]);
  close(pipes[1]);
  char firstOutput;
  const bool started = read(pipes[0], &firstOutput, 1) == 1;
  usleep(NextSeed() % maxMicroseconds);
  ::kill(child, SIGKILL);
  int status;
  waitpid(child, &status, 0);
  close(pipes[0]);
  return started && WTERMSIG(status) == SIGKILL;
}
