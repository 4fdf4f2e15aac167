#pragma once

#include <exception>
#include <source_location>
#include <string>

namespace Common::Utils::ExceptionExtensions {

/// Builds a report for the log: the exception and those nested in it, where it was caught, the call
/// stack and the machine. `additional` is extra context from the caller.
std::string ToLogString(const std::exception& exception, const std::string& additional = {},
                        std::source_location frame = std::source_location::current());

}  // namespace Common::Utils::ExceptionExtensions
