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
    // Nothing in the copies runs before they are handed out.
    engine::Object& shelf = engine::CreateObject(pool->path, &Owner());
    shelf.SetActive(false);
    for (int i = 0; pool->original && i < pool->copies; ++i) {
      engine::Object& copy = engine::Instantiate(*pool->original, &shelf);
      copy.SetActive(false);
      idle.push_back(copy.GetOrAdd<ObjectPoolItem>());
    }
    shelf.SetActive(true);
  }
}

ObjectPoolItem* ObjectPoolManager::GetObject(int id) {
  auto pool = objects_.find(id);
  while (pool != objects_.end() && !pool->second.empty()) {
    engine::Ref<ObjectPoolItem> item = pool->second.front();
    pool->second.pop_front();
    if (!item) continue;
    item->Init(id);
    return item;
  }
  return nullptr;
}
