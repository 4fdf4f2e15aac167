// Lends the bodies of people to a rhythm scene: they move to the beat, though the world stands
// still.
#pragma once

#include <vector>

#include "engine/animation/animator.h"

/// Their own motion comes back with the end of this.
class Dancers {
 public:
  Dancers() = default;
  Dancers(const Dancers&) = delete;
  ~Dancers();

  void Add(engine::Animator* animator, std::shared_ptr<engine::Controller> motion);
  void SetTempo(float speed);
  void Beat();
  /// The move that belongs to a beat type.
  void Move(int beatType);
  void All(const char* trigger);

 private:
  struct Dancer {
    engine::Ref<engine::Animator> animator;
    std::shared_ptr<engine::Controller> own;
  };
  std::vector<Dancer> dancers_;
};
