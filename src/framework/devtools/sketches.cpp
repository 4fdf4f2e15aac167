// Goes through what is invisible and can be drawn, one press after the other.
#include "engine/sketch/sketch.h"
#include "framework/devtools/dev_fragment.h"

namespace States {
namespace {

std::string shown;  // none at first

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
