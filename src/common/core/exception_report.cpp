/*
 * Builds a plain-text report of a caught exception, with "\r\n" between its lines. Its sections
 * have a fixed order: the place of the catch, the exception, the call stack, the nested exceptions
 * from the outside in, the caller's extra text if it isn't empty, and the device.
 */
#include "common/core/exception_report.h"

#include <execinfo.h>

#include <cstdlib>
#include <memory>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/device.h"

namespace Common::Utils {

using engine::Join;

namespace {
constexpr const char *tab = "   ", *nl = "\r\n";

/// Removes the last name from a qualified name such as "Gameplay::Chest::Open", and returns it.
std::string TakeLastName(std::string& function) {
  // Without "::" the whole string is the name, and an empty string is left.
  auto colons = function.rfind("::");
  std::string name = function.substr(colons == function.npos ? 0 : colons + 2);
  function.resize(colons == function.npos ? 0 : colons);
  return name;
}

std::string Location(const std::source_location& frame) {
  std::string function = frame.function_name();
  // Cuts off the parameters and then the return type: "void Gameplay::Chest::Open(int)" becomes
  // "Gameplay::Chest::Open". Without "(" the minimum keeps the full length, and without a blank
  // npos + 1 is 0, so nothing is cut.
  function.resize(std::min(function.find('('), function.size()));
  function.erase(0, function.rfind(' ') + 1);
  std::string method = TakeLastName(function), owner = TakeLastName(function);
  return Join("Exception Location:", nl, tab, "Namespace: ", function, nl, tab,
              "Class Name: ", owner, nl, tab, "Method Name: ", method, nl);
}

std::string StackTrace() {
  void* calls[64];
  int count = backtrace(calls, 64);
  // backtrace_symbols allocates one block for all names, so a single free releases them. If it
  // returns null, the trace stays empty.
  std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(calls, count), std::free);
  std::string trace;
  for (int i = 0; names && i < count; ++i) trace += Join(nl, " ", names.get()[i]);
  return trace;
}

std::string Inner(const std::exception& outer) {
  try {
    // Throws the nested exception if there is one. The handler calls Inner again to follow the
    // chain, which ends at an exception that has none nested in it or is no std::exception.
    std::rethrow_if_nested(outer);
  } catch (const std::exception& inner) {
    return Join(tab, nl, "Inner Exception Info:", nl, tab, tab, "Message: ", inner.what(), nl, tab,
                tab, "Source: ", engine::DottedName(typeid(inner)), nl, Inner(inner));
  } catch (...) {
  }
  return {};
}
}  // namespace

std::string ExceptionExtensions::ToLogString(const std::exception& exception,
                                             const std::string& additional,
                                             std::source_location frame) {
  using namespace engine::Device;
  std::string report = Location(frame);
  report += Join("Exception Information:", nl, tab, "Message: ", exception.what(), nl, tab,
                 "Source: ", engine::DottedName(typeid(exception)), nl, nl);
  report += Join("Stack Trace: ", StackTrace(), nl, nl, Inner(exception));
  if (!additional.empty()) report += Join("Additional Object Info", nl, tab, additional, nl);
  return report + Join("Device Info:", nl, tab, "Device OS: ", SystemName(), nl, tab,
                       "Device Model: ", ModelName(), nl, tab, "Device Type: Desktop", nl, tab,
                       "Device Name: ", HostName(), nl, tab, "Device ID: ", UniqueId(), nl, tab,
                       "Device Memory: ", MemoryMegabytes(), nl);
}

}  // namespace Common::Utils
