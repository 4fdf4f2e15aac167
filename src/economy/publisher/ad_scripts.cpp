// Components that a publisher adds to the views of a phone's edition, to request ads.
#include "economy/publisher/ad_manager.h"
#include "engine/canvas/button.h"
#include "engine/canvas/toggle.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"

namespace {

void OnClickOf(engine::Component& script, void (*request)()) {
  script.Owner().GetOrAdd<engine::Button>().clicked.Add(script, request);
}

/// Requests the plain full-screen ad each time its object is switched on.
class ShowAD : public engine::Component {
 public:
  DESCRIBE(ShowAD, engine::Component)
  void OnEnabled() override { ADManager::ShowWhiteAd(); }
};
REGISTER_COMPONENT(ShowAD)

/// Requests the app store's kind of full-screen ad each time its object is switched on.
class ShowBlackAd : public engine::Component {
 public:
  DESCRIBE(ShowBlackAd, engine::Component)
  void OnEnabled() override { ADManager::ShowBlackAd(); }
};
REGISTER_COMPONENT(ShowBlackAd)

/// Requests the box ad each time its object is switched on.
class ShowBox : public engine::Component {
 public:
  DESCRIBE(ShowBox, engine::Component)
  void OnEnabled() override { ADManager::ShowBox(); }
};
REGISTER_COMPONENT(ShowBox)

/// Requests the plain full-screen ad when the button on its object is pressed.
class BtnWhiteAD : public engine::Component {
 public:
  DESCRIBE(BtnWhiteAD, engine::Component)
  void OnStart() override {
    OnClickOf(*this, [] { ADManager::ShowWhiteAd(); });
  }
};
REGISTER_COMPONENT(BtnWhiteAD)

/// Requests the app store's kind of full-screen ad when the button on its object is pressed.
class BtnBlackAD : public engine::Component {
 public:
  DESCRIBE(BtnBlackAD, engine::Component)
  void OnStart() override {
    OnClickOf(*this, [] { ADManager::ShowBlackAd(); });
  }
};
REGISTER_COMPONENT(BtnBlackAD)

/// Requests the box ad, and then a full-screen ad, when the button on its object is pressed.
class BtnBox : public engine::Component {
 public:
  DESCRIBE(BtnBox, engine::Component)
  void OnStart() override {
    OnClickOf(*this, [] {
      ADManager::ShowBox();
      ADManager::ShowBlackAd();
    });
  }
};
REGISTER_COMPONENT(BtnBox)

/// Requests the app store's kind of full-screen ad when the toggle on its object is switched on.
class ToggleBlackAD : public engine::Component {
 public:
  DESCRIBE(ToggleBlackAD, engine::Component)
  void OnStart() override {
    Owner().GetOrAdd<engine::Toggle>().changed.Add(*this, [](bool on) {
      if (on) ADManager::ShowBlackAd();
    });
  }
};
REGISTER_COMPONENT(ToggleBlackAD)

/// Loads a scene when its object is clicked.
class SceneLoader : public engine::Component, public engine::PointerClick {
 public:
  std::string sceneName;
  DESCRIBE(SceneLoader, engine::Component, sceneName)

  void OnPointerClick(const engine::Pointer&) override {
    if (engine::Scenes::Find(sceneName)) return;
    engine::Scenes::LoadNow(sceneName);
    engine::Log::Info("SceneLoader:场景切换到", sceneName);
  }
};
REGISTER_COMPONENT(SceneLoader)

/// Hides the publisher's loading panel and log canvas once the game's scene has started.
class GameScene : public engine::Component {
 public:
  engine::Ref<engine::Object> Panel_Loading, logCanvas;
  DESCRIBE(GameScene, engine::Component, Panel_Loading, logCanvas)

  void OnStart() override {
    for (engine::Object* cover : {Panel_Loading.Get(), logCanvas.Get()})
      if (cover) cover->SetActive(false);
  }
};
REGISTER_COMPONENT(GameScene)

}  // namespace
