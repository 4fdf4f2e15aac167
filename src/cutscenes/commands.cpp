// What a walkthrough can do with cut-scenes.
#include <stdexcept>

#include "cutscenes/cut_scenes_manager.h"
#include "engine/core/loop.h"
#include "engine/walkthrough/command.h"
#include "screens/play/play.h"

namespace {
using Common::Managers::Manager;

const engine::Command skip("skip", "waits for the next cut-scene and ends it, as a press does",
                           [](const engine::Words&) {
                             auto& scenes = Manager::Get<CutScenesManager>();
                             for (int i = 0; i < 600 && !scenes.IsPlaying(); ++i)
                               engine::Loop::Run(1.0 / 60);
                             if (!scenes.IsPlaying()) throw std::runtime_error("none came");
                             scenes.End();
                             while (!States::IsPlaying()) engine::Loop::Run(1.0 / 60);
                             return "";
                           });

}  // namespace
