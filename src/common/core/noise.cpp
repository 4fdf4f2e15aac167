/*
 * Computes gradient noise: a permutation table turns the lattice points around a position into
 * gradients, whose dot products with the offsets to the position are combined. Both Perlin
 * variants share one fixed table and the same helpers, and blend the corners of a square or cube.
 * SimplexNoise shuffles its own table from the seed on construction; Evaluate only reads it,
 * through Sum, which adds up fading contributions instead of blending.
 */
#include "common/core/noise.h"

#include <random>

#include "engine/core/math.h"

namespace Common::Utils {

// ---- Perlin -------------------------------------------------------------------------------------

namespace {
// clang-format off
constexpr std::uint8_t permutation[256] = {
    151, 160, 137,  91,  90,  15, 131,  13, 201,  95,  96,  53, 194, 233,   7, 225,
    140,  36, 103,  30,  69, 142,   8,  99,  37, 240,  21,  10,  23, 190,   6, 148,
    247, 120, 234,  75,   0,  26, 197,  62,  94, 252, 219, 203, 117,  35,  11,  32,
     57, 177,  33,  88, 237, 149,  56,  87, 174,  20, 125, 136, 171, 168,  68, 175,
     74, 165,  71, 134, 139,  48,  27, 166,  77, 146, 158, 231,  83, 111, 229, 122,
     60, 211, 133, 230, 220, 105,  92,  41,  55,  46, 245,  40, 244, 102, 143,  54,
     65,  25,  63, 161,   1, 216,  80,  73, 209,  76, 132, 187, 208,  89,  18, 169,
    200, 196, 135, 130, 116, 188, 159,  86, 164, 100, 109, 198, 173, 186,   3,  64,
     52, 217, 226, 250, 124, 123,   5, 202,  38, 147, 118, 126, 255,  82,  85, 212,
    207, 206,  59, 227,  47,  16,  58,  17, 182, 189,  28,  42, 223, 183, 170, 213,
    119, 248, 152,   2,  44, 154, 163,  70, 221, 153, 101, 155, 167,  43, 172,   9,
    129,  22,  39, 253,  19,  98, 108, 110,  79, 113, 224, 232, 178, 185, 112, 104,
    218, 246,  97, 228, 251,  34, 242, 193, 238, 210, 144,  12, 191, 179, 162, 241,
     81,  51, 145, 235, 249,  14, 239, 107,  49, 192, 214,  31, 181, 199, 106, 157,
    184,  84, 204, 176, 115, 121,  50,  45, 127,   4, 150, 254, 138, 236, 205,  93,
    222, 114,  67,  29,  24,  72, 243, 141, 128, 195,  78,  66, 215,  61, 156, 180};
// clang-format on
int p(int index) { return permutation[index & 255]; }

// The slope is 0 at both ends, so neighbouring cells join without a crease. fade(0.5) is 0.5.
float fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }
float lerp(float a, float b, float t) { return a + t * (b - a); }

/// Returns the dot product of one of twelve gradients, which the hash chooses, and the offset
/// (x, y, z) from the gradient's lattice corner.
float grad(int hash, float x, float y, float z) {
  int h = hash & 15;
  // Sixteen hash values share twelve gradients, so 12 to 15 repeat earlier ones: 14 gives y - x,
  // just as 1 does.
  float a = h < 8 ? x : y, b = h < 4 ? y : h == 12 || h == 14 ? x : z;
  return (h & 1 ? -a : a) + (h & 2 ? -b : b);
}
}  // namespace

// Wraps the far corner onto the first cell, so that both edges of a tile share gradients: with
// repeat_ 4, 3 leads to 0.
int AltPerlin::inc(int num) const { return repeat_ > 0 ? (num + 1) % repeat_ : num + 1; }

float AltPerlin::perlin(float x, float y, float z) const {
  if (repeat_ > 0) {
    auto period = static_cast<float>(repeat_);
    x = std::fmod(x, period);
    y = std::fmod(y, period);
    z = std::fmod(z, period);
  }
  float xf = x - std::trunc(x), yf = y - std::trunc(y), zf = z - std::trunc(z);
  int xi = static_cast<int>(x) & 255, yi = static_cast<int>(y) & 255,
      zi = static_cast<int>(z) & 255;
  float u = fade(xf), v = fade(yf);
  auto layer = [&](int zi, float zf) {
    auto row = [&](int yi, float yf) {
      // The lookups must take x, y and z in the same order for each corner, or adjoining cells
      // would disagree about a shared gradient.
      return lerp(grad(p(p(p(xi) + yi) + zi), xf, yf, zf),
                  grad(p(p(p(inc(xi)) + yi) + zi), xf - 1, yf, zf), u);
    };
    return lerp(row(yi, yf), row(inc(yi), yf - 1), v);
  };
  return (lerp(layer(zi, zf), layer(inc(zi), zf - 1), fade(zf)) + 1) / 2;
}

// Three octaves with persistence 0.5 weigh 1, 0.5 and 0.25, and the sum is divided by 1.75.
// `octaves` must be at least 1, as 0 would give 0 / 0.
float AltPerlin::OctavePerlin(float x, float y, float z, int octaves, float persistence) const {
  float total = 0, maxValue = 0, frequency = 1, amplitude = 1;
  for (int i = 0; i < octaves; ++i) {
    total += perlin(x * frequency, y * frequency, z * frequency) * amplitude;
    maxValue += amplitude;
    amplitude *= persistence;
    frequency *= 2;
  }
  return total / maxValue;
}

float Perlin(float x, float y) {
  // Rounding down keeps the offsets in 0..1 below zero, too: -0.25 lies in cell -1 at 0.75.
  float left = std::floor(x), low = std::floor(y);
  float xf = x - left, yf = y - low;
  int xi = static_cast<int>(left), yi = static_cast<int>(low);
  auto row = [&](int yi, float yf) {
    return lerp(grad(p(p(p(xi) + yi)), xf, yf, 0), grad(p(p(p(xi + 1) + yi)), xf - 1, yf, 0),
                fade(xf));
  };
  return (lerp(row(yi, yf), row(yi + 1, yf - 1), fade(yf)) + 1) / 2;
}

// ---- OpenSimplex --------------------------------------------------------------------------------

namespace {
/// The constants of the noise's lattice in N dimensions. The lattice is a grid of cubes, squashed
/// along the diagonal. Each of its points has a gradient, which affects all positions that
/// are nearer than the square root of 2.
template <int N>
struct Lattice;
template <>
struct Lattice<2> {
  // stretch is (1 / sqrt(N + 1) - 1) / N and squish is (sqrt(N + 1) - 1) / N, so each undoes the
  // other. norm scales the final sum.
  static constexpr float stretch = -0.211324865f, squish = 0.366025404f, norm = 1 / 47.0f;
};
template <>
struct Lattice<3> {
  static constexpr float stretch = -1 / 6.0f, squish = 1 / 3.0f, norm = 1 / 103.0f;
};
template <>
struct Lattice<4> {
  static constexpr float stretch = -0.138196601f, squish = 0.309016994f, norm = 1 / 30.0f;
};

/// The gradients: each has one long component and otherwise short ones, with all combinations of
/// signs.
template <int N>
constexpr auto Gradients = [] {
  constexpr float lengths[][2] = {{5, 2}, {11, 4}, {3, 1}};
  std::array<std::array<float, N>, N << N> all;
  // i % N picks the long axis, and the bits of i / N the signs: for N = 2, i = 5 gives (2, -5).
  for (int i = 0; i < N << N; ++i)
    for (int axis = 0; axis < N; ++axis)
      all[i][axis] = lengths[N - 2][axis != i % N] * (i / N >> axis & 1 ? -1 : 1);
  return all;
}();
}  // namespace

SimplexNoise::SimplexNoise() : SimplexNoise(engine::Random::Range(0, INT32_MAX)) {}

SimplexNoise::SimplexNoise(std::int64_t seed) {
  auto state = static_cast<std::uint64_t>(seed);
  auto advance = [&] { state = state * 6364136223846793005u + 1442695040888963407u; };
  std::array<std::uint8_t, 256> source;
  for (int i = 0; i < 256; ++i) source[i] = static_cast<std::uint8_t>(i);
  for (int i = 0; i < 3; ++i) advance();
  for (int i = 255; i >= 0; --i) {
    advance();
    auto r = static_cast<int>(static_cast<std::int64_t>(state + 31) % (i + 1));
    // The signed remainder can be negative: for i = 9, -3 becomes 7.
    if (r < 0) r += i + 1;
    perm_[i] = source[r];
    // The last unused value fills the gap, so each of 0..255 lands in perm_ exactly once.
    source[r] = source[i];
  }
}

template <int N>
float SimplexNoise::Sum(const std::array<float, N>& position) const {
  using L = Lattice<N>;
  float coordinateSum = 0, cellSum = 0;
  for (float x : position) coordinateSum += x;
  std::array<int, N> cell;
  std::array<float, N> inCell;  // the offset from the cell's corner to the position
  for (int i = 0; i < N; ++i) {
    // Stretching makes the cells whole-number cubes, so floor finds the corner. In 3D, (2, 2, 2)
    // stretches to (1, 1, 1); squishing that corner back gives (2, 2, 2), so inCell ends up 0.
    float corner = std::floor(position[i] + coordinateSum * L::stretch);
    cell[i] = static_cast<int>(corner);
    cellSum += corner;
    inCell[i] = position[i] - corner;
  }
  for (float& x : inCell) x -= cellSum * L::squish;

  float sum = 0;
  // Lattice points from -1 to 2 on each axis can be near enough.
  for (int point = 0; point < 1 << 2 * N; ++point) {
    int steps[N], stepSum = 0;
    for (int i = 0; i < N; ++i) stepSum += steps[i] = (point >> 2 * i & 3) - 1;
    float reach = 2, offset[N];
    for (int i = 0; i < N; ++i) {
      offset[i] = inCell[i] - steps[i] - stepSum * L::squish;
      reach -= offset[i] * offset[i];
    }
    // Beyond the radius, the even power below would turn a negative reach into a positive weight.
    // At the rim the weight is 0, so skipping causes no jump.
    if (reach <= 0) continue;
    int hash = 0;
    for (int i = 0; i < N; ++i) hash = perm_[(hash + cell[i] + steps[i]) & 255];
    const auto& gradient = Gradients<N>[hash % Gradients<N>.size()];
    float projection = 0;
    for (int i = 0; i < N; ++i) projection += offset[i] * gradient[i];
    sum += reach * reach * reach * reach * projection;
  }
  return sum * L::norm;
}

float SimplexNoise::Evaluate(float x, float y) const { return Sum<2>({x, y}); }
float SimplexNoise::Evaluate(float x, float y, float z) const { return Sum<3>({x, y, z}); }
float SimplexNoise::Evaluate(float x, float y, float z, float w) const {
  return Sum<4>({x, y, z, w});
}

}  // namespace Common::Utils
