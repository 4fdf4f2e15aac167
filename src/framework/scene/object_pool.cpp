/*
 * Fills the pools once, in the manager's Init, and then moves objects between each pool's idle
 * queue and the game. GetObject takes from the front, and End returns an object to the back under
 * the id that its Init stored.
 */
#include "framework/scene/object_pool.h"

#include "engine/core/log.h"

using Common::Managers::Manager;

REGISTER_COMPONENT(ObjectPoolItem)
REGISTER_COMPONENT(ObjectPoolManager)

void ObjectPoolItem::Init(int poolId) {
  id_ = poolId;
  Owner().SetActive(true);
}

void ObjectPoolItem::End() {
  // An object that is already inactive isn't returned, so a second End can't put it into the queue
  // twice.
  if (!Owner().ActiveSelf() || !Manager::Contains<ObjectPoolManager>()) return;
  Owner().SetActive(false);
  Manager::Get<ObjectPoolManager>().ReturnObject(id_, *this);
}

void ObjectPoolManager::Init() {
  for (const auto& pool : engine::LoadAll<ObjectPoolItemBase>("pools")) {
    if (objects_.contains(pool->itemId)) {
      engine::Log::Error("There are two pools with the id ", pool->itemId);
      continue;
    }
    auto& idle = objects_[pool->itemId];
    // The copies are created below an inactive object, so that their components don't start before
    // a copy is taken from the pool.
    engine::Object& parent = engine::CreateObject(pool->path, &Owner());
    parent.SetActive(false);
    for (int i = 0; pool->original && i < pool->copies; ++i) {
      engine::Object& copy = engine::Instantiate(*pool->original, &parent);
      copy.SetActive(false);
      idle.push_back(copy.GetOrAdd<ObjectPoolItem>());
    }
    parent.SetActive(true);
  }
}

ObjectPoolItem* ObjectPoolManager::GetObject(int id) {
  auto pool = objects_.find(id);
  while (pool != objects_.end() && !pool->second.empty()) {
    engine::Ref<ObjectPoolItem> item = pool->second.front();
    pool->second.pop_front();
    // An empty reference is dropped for good and the next one is tried.
    if (!item) continue;
    item->Init(id);
    return item;
  }
  return nullptr;
}
