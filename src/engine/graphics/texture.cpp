/*
 * Keeps a picture as RGBA pixels in memory and copies it to a GL texture on demand. Decoding and
 * encoding flip the rows, because picture files start at the top and `pixels_` at the bottom.
 * Writes only widen a range of changed rows; `GpuId` uploads that range when the texture is next
 * used, then empties it.
 */
#include "engine/graphics/texture.h"

#include <GLES3/gl3.h>

#include <cstring>

#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#include <stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb_image_write.h>

#include "engine/core/log.h"

namespace engine {

// Sizes below 1 become 1, so there is at least one pixel. The range of changed rows starts out
// covering the whole picture.
Texture::Texture(int width, int height, Pixel fill)
    : width_(std::max(width, 1)),
      height_(std::max(height, 1)),
      pixels_(static_cast<std::size_t>(width_) * height_, fill),
      lastChanged_(height_ - 1) {}

std::shared_ptr<Texture> Texture::FromFile(const std::string& file) {
  auto texture = FromBytes(Resources::ReadFile(file));
  if (!texture) Log::Error(file, " is not a picture that can be read");
  return texture;
}

std::shared_ptr<Texture> Texture::FromBytes(std::string_view bytes) {
  int width, height, channels;
  stbi_set_flip_vertically_on_load_thread(true);
  // The final 4 asks for RGBA whatever the file holds, so the data matches `Pixel` and can be
  // copied as one block.
  stbi_uc* data =
      stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(bytes.data()),
                            static_cast<int>(bytes.size()), &width, &height, &channels, 4);
  if (!data) {
    Log::Warning("A picture can't be read: ", stbi_failure_reason());
    return nullptr;
  }
  auto texture = std::make_shared<Texture>(width, height);
  std::memcpy(texture->pixels_.data(), data, texture->pixels_.size() * sizeof(Pixel));
  stbi_image_free(data);
  return texture;
}

std::string Texture::ToPng() const {
  std::string png;
  auto append = [](void* to, void* data, int size) {
    static_cast<std::string*>(to)->append(static_cast<char*>(data), size);
  };
  stbi_flip_vertically_on_write(true);
  stbi_write_png_to_func(append, &png, width_, height_, 4, pixels_.data(), width_ * 4);
  return png;
}

// x and y must lie inside the picture, as they aren't checked. Writing rows 10 and 20 after an
// upload makes the range 10..20, so 11 rows are sent.
void Texture::Set(int x, int y, Pixel pixel) {
  pixels_[y * width_ + x] = pixel;
  firstChanged_ = std::min(firstChanged_, y);
  lastChanged_ = std::max(lastChanged_, y);
}

// The rows are marked now, not when they are written. After the next upload, call this again
// instead of writing through an old reference.
std::vector<Pixel>& Texture::Change() {
  firstChanged_ = 0;
  lastChanged_ = height_ - 1;
  return pixels_;
}

Color Texture::Sample(float u, float v) const {
  // Pixel centres lie at half steps. With a width of 4, u = 0.5 gives x = 1.5, an even mix of
  // columns 1 and 2.
  float x = u * width_ - 0.5f, y = v * height_ - 0.5f;
  int left = static_cast<int>(std::floor(x)), low = static_cast<int>(std::floor(y));
  auto at = [&](int column, int row) {
    auto wrap = [&](int i, int size) {
      // The remainder of a negative number is negative in C++, hence the second step: column -1 of
      // 4 repeats as 3.
      return edge == Edge::Clamp ? std::clamp(i, 0, size - 1) : ((i % size) + size) % size;
    };
    Pixel p = Get(wrap(column, width_), wrap(row, height_));
    return vec4(p.r, p.g, p.b, p.a) / 255.0f;
  };
  vec4 lower = glm::mix(at(left, low), at(left + 1, low), x - left);
  vec4 upper = glm::mix(at(left, low + 1), at(left + 1, low + 1), x - left);
  vec4 mixed = glm::mix(lower, upper, y - low);
  return {mixed.r, mixed.g, mixed.b, mixed.a};
}

unsigned Texture::GpuId() const {
  bool isNew = gpuObject_.Make(), changed = firstChanged_ <= lastChanged_;
  // Packs the settings into 0..7, so they never equal the initial -1.
  int settings = static_cast<int>(filter) + 2 * static_cast<int>(edge) + 4 * mipmaps;
  if (!isNew && !changed && settings == settings_) return gpuObject_.Id();
  glBindTexture(GL_TEXTURE_2D, gpuObject_.Id());
  if (isNew)
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width_, height_, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels_.data());
  else if (changed)
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, firstChanged_, width_, lastChanged_ + 1 - firstChanged_,
                    GL_RGBA, GL_UNSIGNED_BYTE, &pixels_[firstChanged_ * width_]);
  // Mipmaps are derived from the full-size level, so this must follow the upload.
  if (mipmaps) {
    // The smallest mipmap has 1/16 of the texture's width. In smaller ones the tiles of a sheet
    // would blend into each other.
    constexpr int maxLevel = 4;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, maxLevel);
    glGenerateMipmap(GL_TEXTURE_2D);
  }
  int smooth = filter == Filter::Smooth ? GL_LINEAR : GL_NEAREST;
  // Without mipmaps the filter mustn't ask for them, or GL would treat the texture as incomplete.
  int minified = !mipmaps                   ? smooth
                 : filter == Filter::Smooth ? GL_LINEAR_MIPMAP_NEAREST
                                            : GL_NEAREST_MIPMAP_NEAREST;
  int wrapping = edge == Edge::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, minified);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrapping);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrapping);
  // An empty range has its first row after its last, so the next `Set` narrows it to a single row.
  firstChanged_ = height_;
  lastChanged_ = -1;
  settings_ = settings;
  return gpuObject_.Id();
}

}  // namespace engine
