/*
 * Creates OpenGL objects on demand and deletes them after their owners are gone. OpenGL calls need
 * the thread that has the context, but a destructor may run on another, so it only queues the id
 * under a mutex. DeleteUnowned later empties the queue on the drawing thread.
 */
#include "engine/graphics/on_card.h"

#include <GLES3/gl3.h>

#include <mutex>
#include <vector>

namespace engine {

namespace {
struct Unowned {
  OnCard::Kind kind;
  unsigned id;
  int window;
};
std::mutex mutex;
/// Never destroyed: the last resources go at the very end of the program.
std::vector<Unowned>& unowned = *new std::vector<Unowned>;
}  // namespace

OnCard::~OnCard() {
  if (!id_) return;
  std::lock_guard lock(mutex);
  unowned.push_back({kind_, id_, window_});
}

bool OnCard::Make() {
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

void OnCard::DeleteUnowned() {
  std::lock_guard lock(mutex);
  for (const auto& [kind, id, madeFor] : unowned) {
    // Ids made for an earlier window are forgotten without a call, because the same number may now
    // name an object of the current window.
    if (madeFor != window) continue;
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
