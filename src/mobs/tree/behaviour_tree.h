// How creatures decide: a tree of small questions and deeds, whose root is asked in each physics
// step. Each answers whether it is done, has failed, or goes on.
//
//   auto tree = Make<SelectorNode>(
//       Make<SequenceNode>(Make<IsPlayerCloseNode>(mob, 4.0f), Make<RunNode>(mob)),
//       Make<LoopNode>(Make<WaitNode>(2.0f, 5.0f), Make<WanderNode>(mob)));
//   tree->Update();                       // in each step
//
// Nothing is reset when a branch is left: a wait that was begun ends by the clock, and a loop goes
// on with the child where it stopped.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/clock.h"

namespace Common::BehaviourTrees {

enum class Status { SUCCESS, FAILURE, RUNNING };

class Node {
 public:
  virtual ~Node() = default;
  /// One step; leaves the answer in `status`.
  virtual void Update() = 0;

  Status status = Status::SUCCESS;
};
using NodePtr = std::unique_ptr<Node>;

/// Puts a node into a tree. Whatever is given to a composite is its children.
template <class T, class... Arguments>
std::unique_ptr<T> Make(Arguments&&... arguments) {
  return std::make_unique<T>(std::forward<Arguments>(arguments)...);
}

class CompositeNode : public Node {
 public:
  template <class... Nodes>
  explicit CompositeNode(std::unique_ptr<Nodes>... nodes) {
    Add(std::move(nodes)...);
  }
  template <class... Nodes>
  void Add(std::unique_ptr<Nodes>... nodes) {
    (children.push_back(std::move(nodes)), ...);
  }

 protected:
  std::vector<NodePtr> children;
};

/// One after the other, each time from the first, until one isn't done.
class SequenceNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

/// The first that doesn't fail. Asks from the first each time.
class SelectorNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

/// All of them, whatever they answer: the root of a creature.
class ParallelNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

/// One child a step, and the next one once it is done or has failed; for ever. Needs a child.
class LoopNode : public CompositeNode {
 public:
  template <class... Nodes>
  explicit LoopNode(std::unique_ptr<Nodes>... nodes) : CompositeNode(std::move(nodes)...) {
    status = Status::RUNNING;
  }
  void Update() override;

 private:
  std::size_t currentNodeIndex_ = 0;
};

// Leaves that know only the clock, and themselves

/// Some seconds, drawn anew each time.
class WaitNode : public Node {
 public:
  WaitNode(float from, float to) : from_(from), to_(to) {}
  explicit WaitNode(float duration) : WaitNode(duration, duration) {}
  void Update() override;

 private:
  float from_, to_;
  double endTime_ = 0;
};

/// Fails until its cooldown has run out. With `autoSetCooldown`, every update starts a new cooldown
/// of `cooldown` seconds, so it succeeds only after it has not been ticked for that long.
class CooldownNode : public Node {
 public:
  explicit CooldownNode(bool autoSetCooldown = false, float cooldown = 0)
      : autoSetCd_(autoSetCooldown), cd_(cooldown) {}
  void SetCooldown(float seconds) { endTime_ = engine::Clock::Time() + seconds; }
  void Update() override;

 private:
  bool autoSetCd_;
  float cd_;
  double endTime_ = 0;
};

/// Succeeds once, then fails for ever.
class OneUseNode : public Node {
 public:
  void Update() override {
    status = std::exchange(hasBeenUsed_, true) ? Status::FAILURE : Status::SUCCESS;
  }

 private:
  bool hasBeenUsed_ = false;
};

/// Fails once, then succeeds for ever: in a selector it lets the next child run one time.
class HasAlreadyDiedNode : public Node {
 public:
  void Update() override {
    status = std::exchange(hasDied_, true) ? Status::SUCCESS : Status::FAILURE;
  }

 private:
  bool hasDied_ = false;
};

/// Logs a warning on every update and succeeds. It shows which branch of a tree is reached.
class DebugLog : public Node {
 public:
  explicit DebugLog(std::string message) : msg_(std::move(message)) {}
  void Update() override;

 private:
  std::string msg_;
};

}  // namespace Common::BehaviourTrees
