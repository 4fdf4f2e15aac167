// Pictures, in memory and on the graphics card.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/gpu_object.h"

namespace engine {

struct Pixel {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  bool operator==(const Pixel&) const = default;
};

/// A picture whose pixels can be read and written. Row 0 is the bottom one, as is v = 0.
class Texture : public Resource {
 public:
  static constexpr std::string_view Extensions = ".png .jpg .jpeg";
  enum class Filter { Point, Smooth };
  enum class Edge { Repeat, Clamp };

  Texture(int width, int height, Pixel fill = {});
  static std::shared_ptr<Texture> FromFile(const std::string& file);
  /// Decodes PNG or JPEG bytes. Logs a warning and returns null if they can't be decoded.
  static std::shared_ptr<Texture> FromBytes(std::string_view bytes);
  std::string ToPng() const;

  int Width() const { return width_; }
  int Height() const { return height_; }
  Pixel Get(int x, int y) const { return pixels_[y * width_ + x]; }
  void Set(int x, int y, Pixel pixel);
  const std::vector<Pixel>& Pixels() const { return pixels_; }
  /// Returns all pixels for writing. The whole texture is uploaded again at its next use, whereas
  /// `Set` uploads only the changed rows.
  std::vector<Pixel>& Change();
  /// Samples the texture with bilinear filtering; u and v are 0..1.
  Color Sample(float u, float v) const;

  Filter filter = Filter::Point;
  Edge edge = Edge::Repeat;
  bool mipmaps = true;

  /// Uploads pending changes and returns the GL texture's id. Only rendering code calls this.
  unsigned GpuId() const;

 private:
  int width_, height_;
  std::vector<Pixel> pixels_;
  /// The first and last pixel row that need uploading to the GPU.
  mutable int firstChanged_ = 0, lastChanged_;
  mutable GpuObject gpuObject_{GpuObject::Texture};
  /// The filter, edge and mipmap settings last sent to the GPU, packed; -1 before the first upload.
  mutable int settings_ = -1;
};

}  // namespace engine
