#pragma once

#include <string>

/// Where the tests and their files lie.
extern const std::string TestFolder;
