// The test-script commands for the hospital.
#include "engine/core/loop.h"
#include "engine/input/devices.h"
#include "engine/walkthrough/command.h"
#include "minigames/hospital/patient.h"

namespace {
// Both commands fetch the hospital through this, so a script run in a game without one stops with
// a readable error.
const HospitalManager& RequireHospital() {
  if (const HospitalManager* hospital = HospitalManager::get()) return *hospital;
  throw std::runtime_error("this game has no hospital");
}

const engine::Command hospitalCommands[] = {
    {"cure", "[SECONDS]: keeps the medicine on the virus, until the cure is over",
     [](const engine::Words& words) {
       const auto& hospital = RequireHospital();
       const int frames = int(words.NumberOr(0, 120) / engine::FrameSeconds);
       bool held = false;
       auto hold = [&](bool now) {
         // Sends a key event only when the wanted state changes: exchange stores `now` and returns
         // the previous state, so equal wishes in a row do nothing.
         if (std::exchange(held, now) == now) return;
         now ? engine::Devices::Press(engine::Key::Space)
             : engine::Devices::Release(engine::Key::Space);
       };
       hold(true);  // the cure begins when Space is first pressed
       engine::Loop::Frame(engine::FrameSeconds);
       // A frame can win or lose the cure, which empties fight(), so it is asked again before each
       // use; `frames` only limits the wait.
       for (int i = 0; i < frames && hospital.fight(); ++i) {
         hold(hospital.fight()->Bar() < hospital.fight()->Mark());
         engine::Loop::Frame(engine::FrameSeconds);
       }
       hold(false);
       engine::Loop::Frame(engine::FrameSeconds);
       return "";
     }},
    {"illness",
     "[INDEX]: gives all patients the illness with that index, or each patient another one",
     [](const engine::Words& words) {
       const auto& all = RequireHospital().patients;
       std::size_t next = 0;
       // With two illnesses and no argument, the patients get 0, 1, 0, 1 and so on. An index past
       // the end makes at() throw.
       for (Patient* patient : engine::FindAll<Patient>())
         patient->GetDisese(
             all.at(words.Count() ? std::size_t(words.Number(0)) : next++ % all.size()));
       return "";
     }},
};
}  // namespace
