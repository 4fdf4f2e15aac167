/*
 * Parents tick a child and then read its status, so results climb from the leaves to the root
 * within one update.
 */
#include "mobs/tree/behaviour_tree.h"

#include "engine/core/log.h"
#include "engine/core/math.h"

namespace Common::BehaviourTrees {

void SequenceNode::Update() {
  for (const NodePtr& child : children) {
    child->Update();
    // The assignment is intended: the child's result becomes this node's own before it is tested.
    if (status = child->status; status != Status::SUCCESS) return;
  }
  status = Status::SUCCESS;
}

void SelectorNode::Update() {
  for (const NodePtr& child : children) {
    child->Update();
    if (status = child->status; status != Status::FAILURE) return;
  }
  status = Status::FAILURE;
}

void ParallelNode::Update() {
  for (const NodePtr& child : children) child->Update();
}

void LoopNode::Update() {
  // With three children, the index reaches 3 when the last finishes and returns to 0 here.
  if (currentNodeIndex_ == children.size()) currentNodeIndex_ = 0;
  Node& current = *children[currentNodeIndex_];
  current.Update();
  if (current.status != Status::RUNNING) ++currentNodeIndex_;
}

void WaitNode::Update() {
  const double now = engine::Clock::Time();
  if (status != Status::RUNNING) {
    endTime_ = now + engine::Random::Range(from_, to_);
    status = Status::RUNNING;
  } else if (now > endTime_) {
    status = Status::SUCCESS;
  }
}

void CooldownNode::Update() {
  // Judged before the cooldown is renewed, or an automatic one would always fail.
  status = engine::Clock::Time() > endTime_ ? Status::SUCCESS : Status::FAILURE;
  if (autoSetCd_) SetCooldown(cd_);
}

void DebugLog::Update() { engine::Log::Warning(msg_); }

}  // namespace Common::BehaviourTrees
