// A developer button that switches the engine's debug drawings on, one after the other.
#include "engine/sketch/sketch.h"
#include "framework/devtools/dev_fragment.h"

namespace States {
namespace {

std::string shown;  // the name of the debug drawing that is on; empty if none is

std::string After(const std::string& name) {
  for (const std::string& next : engine::Sketch::Names())
    if (next > name) return next;
  return "";
}

const DevButton sketches{90,
                         [] { return "Sketch " + (engine::Sketch::Shown(shown) ? shown : "OFF"); },
                         [] {
                           engine::Sketch::Show(shown, false);
                           shown = After(shown);
                           engine::Sketch::Show(shown);
                         }};

}  // namespace
}  // namespace States
