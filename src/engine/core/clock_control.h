// The functions by which the game loop advances the clocks. Nothing else includes this.
#pragma once

namespace engine::Clock::Control {
void BeginFrame(double seconds);
void UseDelta(float seconds);
void Reset();
}  // namespace engine::Clock::Control
