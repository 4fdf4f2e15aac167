#pragma once

#include <unistd.h>

#include <cstdio>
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
