// Animates people to the beat of a rhythm game, in real time, while the world is paused.
#pragma once

#include <vector>

#include "engine/animation/animator.h"

/// A group of animators that play a dance controller in real time. The destructor gives each its
/// own controller back.
class Dancers {
 public:
  Dancers() = default;
  Dancers(const Dancers&) = delete;
  ~Dancers();

  void Add(engine::Animator* animator, std::shared_ptr<engine::Controller> motion);
  void SetTempo(float speed);
  void Beat();
  /// Makes all dancers play the dance move for a type of beat in the rhythm game.
  void Move(int beatType);
  void All(const char* trigger);

 private:
  struct Dancer {
    engine::Ref<engine::Animator> animator;
    std::shared_ptr<engine::Controller> own;
  };
  std::vector<Dancer> dancers_;
};
