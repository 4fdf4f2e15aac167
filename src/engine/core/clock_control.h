// The loop's hand on the clocks; nobody else includes this.
#pragma once

namespace engine::Clock::Control {
void BeginFrame(double seconds);
void UseDelta(float seconds);
void Reset();
}  // namespace engine::Clock::Control
