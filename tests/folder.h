#pragma once

#include <string>

/// Where the tests and their files lie.
extern const std::string TestFolder;

/// An empty folder of its own. Names made of process numbers would come again: a test that was
/// killed leaves its files behind.
std::string FreshFolder();
