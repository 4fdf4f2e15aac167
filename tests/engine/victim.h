#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <random>
#include <string>

/// Starts a disabled test of this program in a process of its own, to be killed at any moment. What
/// it writes to file 3 comes out of the pipe that `output` belongs to.
inline pid_t StartVictim(const std::string& test, int output) {
  pid_t child = fork();
  if (child != 0) return child;
  dup2(output, 3);
  for (int i = 4; i < 1024; ++i) close(i);
  if (!freopen("/dev/null", "w", stderr)) _exit(1);
  execl("/proc/self/exe", "tests", ("--gtest_filter=" + test).c_str(),
        "--gtest_also_run_disabled_tests", "--gtest_brief=1", nullptr);
  _exit(1);
}

/// Starts it, waits for its first sign and for so many microseconds at most, and kills it. False if
/// it had ended by itself, as it does when it finds something wrong.
inline bool LiveUntilKilled(const std::string& test, unsigned longest) {
  int pipes[2];
  if (pipe(pipes) != 0) return false;
  const pid_t child = StartVictim(test, pipes[1]);
  close(pipes[1]);
  char sign;
  const bool lived = read(pipes[0], &sign, 1) == 1;
  usleep(std::random_device{}() % longest);
  ::kill(child, SIGKILL);
  int status;
  waitpid(child, &status, 0);
  close(pipes[0]);
  return lived && WTERMSIG(status) == SIGKILL;
}
