#include <gtest/gtest.h>

#include "tests/folder.h"

const std::string TestFolder = TEST_FOLDER;

/// What the drawing library keeps until the end is not ours to free.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  setenv("LC_ALL", "zh_CN.UTF-8", true);  // so that the translations are tested, too
  return RUN_ALL_TESTS();
}
