/*
 * Renders the player's view at a reduced size, softens it on the CPU and wraps it in a sprite.
 * View gets the picture from CameraHandle and hands it to Blur, which in each round runs BlurLines
 * over the rows and then over the columns. ScaleTexture stands apart from this path.
 */
#include "common/scene/linear_blur.h"

#include <algorithm>

#include "common/scene/camera_handle.h"
#include "engine/graphics/window.h"

namespace States {

using engine::Pixel;
using engine::Texture;

namespace {
std::shared_ptr<Texture> NewTexture(int width, int height) {
  auto made = std::make_shared<Texture>(width, height);
  made->filter = Texture::Filter::Smooth;
  made->edge = Texture::Edge::Clamp;
  made->mipmaps = false;
  return made;
}

std::uint8_t ToByte(float fraction) {
  return static_cast<std::uint8_t>(std::lround(fraction * 255));
}

/// Blurs rows or columns by averaging the neighbouring pixels of each. A line has `length` pixels,
/// which are `step` apart in memory; the lines are `lineStep` apart.
void BlurLines(const std::vector<Pixel>& from, std::vector<Pixel>& to, int radius, int lines,
               int lineStep, int length, int step) {
  int window = 2 * radius + 1;
  for (int line = 0; line < lines; ++line) {
    // Clamping repeats the edge pixels beyond both ends of the line, so the window is full
    // everywhere.
    auto at = [&](int i) { return from[line * lineStep + std::clamp(i, 0, length - 1) * step]; };
    int r = 0, g = 0, b = 0;
    auto add = [&](Pixel p, int sign) {
      r += sign * p.r;
      g += sign * p.g;
      b += sign * p.b;
    };
    // Starts the running sums one pixel short of a full window. Each step then adds the pixel
    // ahead, writes the mean and drops the pixel behind, so the cost per pixel doesn't grow with
    // the radius.
    for (int i = -radius; i < radius; ++i) add(at(i), 1);
    for (int i = 0; i < length; ++i) {
      add(at(i + radius), 1);
      // Adding half the window rounds to the nearest value: with radius 2, a sum of 13 gives (13 +
      // 2) / 5 = 3.
      auto mean = [&](int sum) { return static_cast<std::uint8_t>((sum + radius) / window); };
      to[line * lineStep + i * step] = {mean(r), mean(g), mean(b), 255};
      add(at(i - radius), -1);
    }
  }
}
}  // namespace

std::shared_ptr<Texture> LinearBlur::ScaleTexture(const Texture& source, int width, int height) {
  auto scaled = NewTexture(width, height);
  auto& pixels = scaled->Change();
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      auto color = source.Sample(static_cast<float>(x) / static_cast<float>(width),
                                 static_cast<float>(y) / static_cast<float>(height));
      pixels[y * width + x] = {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
    }
  return scaled;
}

std::shared_ptr<Texture> LinearBlur::Blur(std::shared_ptr<Texture> image, int radius,
                                          int iterations) {
  // Returns the same texture, not a copy, and leaves its alpha as it is.
  if (iterations <= 0) return image;
  int width = image->Width(), height = image->Height();
  auto blurred = NewTexture(width, height);
  auto& result = blurred->Change();
  result = image->Pixels();
  // A second buffer is needed because the moving window still reads pixels whose blurred values
  // have already been written.
  std::vector<Pixel> rowsBlurred(result.size());
  for (int i = 0; i < iterations; ++i) {
    // Rows are `width` apart and their pixels 1 apart; for the columns below, the two steps swap.
    BlurLines(result, rowsBlurred, radius, height, width, width, 1);
    BlurLines(rowsBlurred, result, radius, width, 1, height, width);
  }
  return blurred;
}

std::shared_ptr<engine::Sprite> LinearBlur::View() {
  // The view is drawn at a fifth of the window's width and height, as a blurred picture has no
  // details.
  constexpr int Divisor = 5;
  // A window of 1920 by 1080 gives a picture of 384 by 216.
  auto picture =
      CameraHandle::DrawView(engine::Window::Width() / Divisor, engine::Window::Height() / Divisor);
  return picture ? std::make_shared<engine::Sprite>(Blur(picture, 2, 2)) : nullptr;
}

}  // namespace States
