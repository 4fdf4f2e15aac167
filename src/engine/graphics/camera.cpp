/*
 * Converts between world, view and pixel coordinates for cameras, and manages the off-screen
 * targets they can draw into. PixelArea underlies both directions of the conversion, so ToScreen
 * and FromScreen agree on the same rectangle, whether it lies in the window or in a target.
 * Targets create their framebuffer at the first Bind, which CopyTo and Read call themselves.
 */
#include "engine/graphics/camera.h"

#include <GLES3/gl3.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/graphics/material.h"
#include "engine/graphics/window.h"

namespace engine {

REGISTER_COMPONENT(Camera)

mat4 Camera::View() const {
  // The conjugate of a unit quaternion is its inverse. The view undoes the object's position
  // first, then its rotation.
  mat4 turn = glm::mat4_cast(glm::conjugate(Owner().Rotation()));
  return glm::translate(turn, -Owner().Position());
}

mat4 Camera::Projection() const {
  vec4 pixels = PixelArea();
  // At least one pixel each way, so that an empty area doesn't divide by zero.
  float aspect = std::max(pixels.z, 1.0f) / std::max(pixels.w, 1.0f);
  // "LH" converts from the engine's left-handed space, in which z points forward.
  if (orthographicSize > 0) {
    float h = orthographicSize, w = h * aspect;
    return glm::orthoLH_NO(-w, w, -h, h, nearClip, farClip);
  }
  return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearClip, farClip);
}

vec4 Camera::PixelArea() const {
  float width = target ? target->Width() : Window::Width();
  float height = target ? target->Height() : Window::Height();
  // The area is in fractions of the surface: a width of 0.5 on 1280 pixels gives 640.
  return glm::round(area * vec4(width, height, width, height));
}

vec3 Camera::ToScreen(vec3 world) const {
  vec4 view = View() * vec4(world, 1), clip = Projection() * view, pixels = PixelArea();
  // A point in the plane of the eye would be infinitely far away on the screen.
  float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
  // Maps -1..1 to the area: 0.5 in an area 800 pixels wide becomes 600.
  vec2 pixel = (vec2(clip) / w + 1.0f) * 0.5f * vec2(pixels.z, pixels.w);
  // The third value is the distance along the camera's forward axis, the depth that FromScreen
  // takes.
  return {vec2(pixels) + pixel, view.z};
}

vec3 Camera::FromScreen(vec2 pixel, float depth) const {
  vec4 pixels = PixelArea();
  vec2 clip = (pixel - vec2(pixels)) / vec2(pixels.z, pixels.w) * 2.0f - 1.0f;
  mat4 projection = Projection();
  // Undoes the projection's scale. In perspective the result is the offset at depth 1, so it grows
  // with the depth; an orthographic offset is the same at every depth.
  vec2 side = clip / vec2(projection[0][0], projection[1][1]);
  if (orthographicSize <= 0) side *= depth;
  return Owner().Position() + Owner().Rotation() * vec3(side, depth);
}

Camera::Ray Camera::RayThrough(vec2 pixel) const {
  vec3 origin = FromScreen(pixel, nearClip);
  // Two points on the same pixel, one unit of depth apart, give the direction for both kinds of
  // projection.
  return {origin, Normalized(FromScreen(pixel, nearClip + 1) - origin)};
}

Target::Target(int width, int height)
    : picture_(std::make_shared<Texture>(width, height, Pixel{0, 0, 0, 0})) {
  picture_->mipmaps = false;
  picture_->filter = Texture::Filter::Smooth;
  picture_->edge = Texture::Edge::Clamp;
  // Frees main memory, because the pixels are needed only on the GPU.
  picture_->Change() = std::vector<Pixel>();
}

void Target::Bind() const {
  unsigned picture = picture_->GpuId();
  bool isNew = buffer_.Make();
  glBindFramebuffer(GL_FRAMEBUFFER, buffer_.Id());
  // The framebuffer remembers its attachments, so later calls only bind it.
  if (!isNew) return;
  depth_.Make();
  glBindTexture(GL_TEXTURE_2D, depth_.Id());
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT32F, Width(), Height());
  // OpenGL ES can't filter a depth texture linearly without a comparison mode.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture, 0);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth_.Id(), 0);
}

void Target::CopyTo(const Target& other) const {
  // Makes sure that the other framebuffer exists. The next call then binds this one for reading
  // and drawing, and the line after it redirects only the drawing.
  other.Bind();
  Bind();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.buffer_.Id());
  // A blit is clipped by the scissor rectangle too. The test stays off afterwards.
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
}

std::shared_ptr<Texture> Target::Read() const {
  auto copy = std::make_shared<Texture>(Width(), Height());
  // Without a window there is no context to read from, so the caller gets the new texture
  // unfilled.
  if (!Window::IsOpen()) return copy;
  Bind();
  glReadPixels(0, 0, Width(), Height(), GL_RGBA, GL_UNSIGNED_BYTE, copy->Change().data());
  return copy;
}

}  // namespace engine
