#include "engine/graphics/gpu_object.h"

#include <GLES3/gl3.h>

#include <mutex>
#include <vector>

namespace engine {

namespace {
/// A GL object whose owner is gone, waiting for the render thread to delete it.
struct Unowned {
  GpuObject::Kind kind;
  unsigned id;
  int window;
};
std::mutex mutex;
/// Never destroyed, because static resources are freed at the very end of the program.
std::vector<Unowned>& unowned = *new std::vector<Unowned>;
}  // namespace

GpuObject::~GpuObject() {
  if (!id_) return;
  std::lock_guard lock(mutex);
  unowned.push_back({kind_, id_, window_});
}

bool GpuObject::Make() {
  if (Made()) return false;
  window_ = window;
  switch (kind_) {
    case Texture:
      glGenTextures(1, &id_);
      break;
    case Buffer:
      glGenBuffers(1, &id_);
      break;
    case Arrays:
      glGenVertexArrays(1, &id_);
      break;
    case Program:
      id_ = glCreateProgram();
      break;
    case Framebuffer:
      glGenFramebuffers(1, &id_);
      break;
  }
  return true;
}

void GpuObject::DeleteUnowned() {
  std::lock_guard lock(mutex);
  for (const auto& [kind, id, objectWindow] : unowned) {
    if (objectWindow != window) continue;  // this object was deleted when its window was closed
    switch (kind) {
      case Texture:
        glDeleteTextures(1, &id);
        break;
      case Buffer:
        glDeleteBuffers(1, &id);
        break;
      case Arrays:
        glDeleteVertexArrays(1, &id);
        break;
      case Program:
        glDeleteProgram(id);
        break;
      case Framebuffer:
        glDeleteFramebuffers(1, &id);
        break;
    }
  }
  unowned.clear();
}

}  // namespace engine
