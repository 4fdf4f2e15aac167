/*
 * Lends animators a dance controller and sends triggers to the whole group. Animators that have
 * since been destroyed are skipped.
 */
#include "minigames/rhythm/dancers.h"

Dancers::~Dancers() {
  for (auto& [animator, own] : dancers_)
    if (animator) {
      animator->controller = own;
      animator->unscaled = false;
      animator->speed = 1;
    }
}

void Dancers::Add(engine::Animator* animator, std::shared_ptr<engine::Controller> motion) {
  if (!animator) return;
  // The own controller must be saved before the next line replaces it. Add an animator only once,
  // or the dance controller is saved as its own.
  dancers_.push_back({engine::Ref(*animator), animator->controller});
  animator->controller = std::move(motion);
  animator->unscaled = true;
}

void Dancers::SetTempo(float speed) {
  for (auto& dancer : dancers_)
    if (dancer.animator) dancer.animator->speed = speed;
}

void Dancers::All(const char* trigger) {
  for (auto& dancer : dancers_)
    if (dancer.animator) dancer.animator->SetTrigger(trigger);
}
void Dancers::Beat() { All("rhythm"); }

void Dancers::Move(int beatType) {
  constexpr const char* Moves[] = {"correct1", "correct2", "correct3"};
  // A beat still waiting to play could otherwise interrupt the move.
  for (auto& dancer : dancers_)
    if (dancer.animator) dancer.animator->ResetTrigger("rhythm");
  // Types count from 1 and repeat after three, so type 4 plays "correct1" again.
  All(Moves[(beatType - 1) % 3]);
}
