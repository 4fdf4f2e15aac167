// Components of the boot scene, which shows a rising percentage while "MainScene" is loaded.
#pragma once

#include <functional>

#include "engine/canvas/text.h"
#include "engine/core/scene.h"

class StartGame : public engine::Component {
 public:
  engine::Ref<engine::Text> info;
  DESCRIBE(StartGame, engine::Component, info)
  REQUIRED(info)

  void OnCreated() override;
  void OnFrame() override;

 private:
  void OnMainSceneLoaded();
  float percentage_ = 0;  // the progress shown, 0 to about 0.9; it follows time, not the loading
};

/// Loads "MainScene" without unloading the current scenes.
class LoadMainSceneAdditively : public engine::Component {
 public:
  DESCRIBE(LoadMainSceneAdditively, engine::Component)

  std::function<void()> onLoaded;
  void OnFrame() override;

 private:
  std::shared_ptr<const engine::SceneLoading> loadOperation_;
};
