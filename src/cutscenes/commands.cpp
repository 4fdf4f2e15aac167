// The test-script commands for cut-scenes.
#include <stdexcept>

#include "cutscenes/cut_scenes_manager.h"
#include "engine/core/loop.h"
#include "engine/walkthrough/command.h"
#include "screens/play/play.h"

namespace {
using Common::Managers::Manager;

/// Runs the game until the condition holds. Throws if that takes more than ten seconds.
void PassUntil(bool (*condition)()) {
  // At most 600 steps of 1/60 s run, which is ten seconds. The condition is asked before each
  // step, so one that already holds runs none.
  for (int i = 0; i < 600 && !condition(); ++i) engine::Loop::Run(1.0 / 60);
  // The loop also stops when its steps run out, so the condition is asked once more.
  if (!condition()) throw std::runtime_error("that takes too long");
}

const engine::Command commands[] = {
    {"skip", "waits for the next cut-scene and ends it, as a press does",
     [](const engine::Words&) {
       PassUntil([] { return Manager::Get<CutScenesManager>().IsPlaying(); });
       Manager::Get<CutScenesManager>().End();
       // End only stops the scene. Its screen closes in a later update, so the script waits until
       // play is back.
       PassUntil(States::IsPlaying);
       return "";
     }},
    {"scene", "NUMBER [OBJECT]: plays that cut-scene, with the object or the player as its subject",
     [](const engine::Words& words) {
       // Without a second word this stays null, and Begin falls back on the player.
       auto* about = words.Count() > 1 ? engine::FindObject(words[1]) : nullptr;
       if (!Manager::Get<CutScenesManager>().StartScene(int(words.Number(0)), about))
         throw std::runtime_error("it can't be played now");
       return "";
     }},
};

}  // namespace
