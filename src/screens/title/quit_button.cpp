/*
 * Closes the game when the Button on the same object is clicked.
 */
#include "engine/canvas/button.h"
#include "engine/core/loop.h"

class QuitButton : public engine::Component {
 public:
  DESCRIBE(QuitButton, engine::Component)
  void OnCreated() override {
    Owner().Get<engine::Button>()->clicked.Add(*this, [] { engine::Loop::Close(); });
  }
};
REGISTER_COMPONENT(QuitButton)
