#pragma once

#include <exception>
#include <source_location>
#include <string>

namespace Common::Utils::ExceptionExtensions {

/// All that helps to find a fault, for the log: the exception and those nested in it, where it was
/// caught and by which calls, and the machine. `additional` tells of the things it happened to.
std::string ToLogString(const std::exception& exception, const std::string& additional = {},
                        std::source_location frame = std::source_location::current());

}  // namespace Common::Utils::ExceptionExtensions
