// Test-script commands that simulate a touch screen.
#include "engine/core/loop.h"
#include "engine/input/devices.h"
#include "engine/walkthrough/command.h"

namespace engine {
namespace {

// Each command runs one frame after its change, so two `finger` lines put their fingers down in
// successive frames, and the first is still down when the second arrives.
const Command fingerCommands[] = {
    {"finger", "NUMBER X Y: finger 1 or another one comes down at a pixel, or moves there",
     [](const Words& words) {
       Devices::Touch(int(words.Number(0)), {words.Number(1), words.Number(2)});
       Loop::Frame(FrameSeconds);
       return "";
     }},
    {"lift", "NUMBER: lifts that finger",
     [](const Words& words) {
       Devices::Lift(int(words.Number(0)));
       Loop::Frame(FrameSeconds);
       return "";
     }},
};

}  // namespace
}  // namespace engine
