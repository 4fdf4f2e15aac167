#include "common/core/random.h"

namespace Common::Utils {

std::int32_t DeterministicRNG::Next(std::int32_t lowerBound, std::int32_t upperBound) {
  // The difference of the bounds can exceed an int. Unsigned numbers wrap around safely.
  auto lower = static_cast<std::uint32_t>(lowerBound);
  auto span = static_cast<std::int32_t>(static_cast<std::uint32_t>(upperBound) - lower);
  auto step = static_cast<std::int64_t>(NextFloat() * static_cast<float>(span));
  return static_cast<std::int32_t>(lower + static_cast<std::uint32_t>(step));
}

}  // namespace Common::Utils
