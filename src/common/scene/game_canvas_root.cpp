/*
 * Finds the marked canvas by a search and remembers it for later calls.
 */
#include "common/scene/game_canvas_root.h"

#include "common/scene/keep_across_scenes.h"

REGISTER_COMPONENT(GameCanvasRoot)

engine::Canvas* GameCanvasRoot::Canvas() {
  // Turns null when the canvas is destroyed, and the next call searches again.
  static engine::Ref<engine::Canvas> known;
  if (!known)
    if (auto* root = engine::FindFirst<GameCanvasRoot>())
      known = root->Owner().Get<engine::Canvas>();
  return known;
}

void GameCanvasRoot::OnCreated() {
  Owner().GetOrAdd<Common::Utils::KeepAcrossScenesBehaviour>();
  Owner().SetSiblingIndex(0);
}
