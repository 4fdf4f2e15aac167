// An object pool for objects that are needed too often to be created anew each time, such as
// projectiles.
//
//   content/pools/arrow.xml:   <ObjectPoolItemBase itemId="3" copies="20" original="combat/arrow"/>
//
//   if (auto* arrow = Manager::Get<ObjectPoolManager>().GetObject(3)) {
//     arrow->Owner().SetPosition(p);
//     ...
//     arrow->End();
//   }
#pragma once

#include <deque>
#include <map>

#include "engine/core/template.h"
#include "framework/managers/manager.h"

/// The component that every pooled object has.
class ObjectPoolItem : public engine::Component {
 public:
  DESCRIBE(ObjectPoolItem, engine::Component)

  /// Called each time the pool hands the object out. It activates the object.
  virtual void Init(int poolId);
  /// Deactivates the object and returns it to its pool.
  virtual void End();

 private:
  int id_ = 0;
};

/// A file that says what one pool holds.
struct ObjectPoolItemBase : engine::DataRecord {
  int itemId = 0;
  int copies = 1;  // the size of the pool, which never grows
  std::shared_ptr<engine::Template> original;
  DESCRIBE(ObjectPoolItemBase, void, itemId, copies, original)
  REQUIRED(original)
};

class ObjectPoolManager : public Common::Managers::Manager {
 public:
  DESCRIBE(ObjectPoolManager, Manager)

  /// Hands out the object that has been idle longest. Null if all are in use, or there is no such
  /// pool.
  ObjectPoolItem* GetObject(int id);
  void ReturnObject(int id, ObjectPoolItem& item) { objects_[id].push_back(item); }

  void Init() override;

 private:
  std::map<int, std::deque<engine::Ref<ObjectPoolItem>>> objects_;  // the idle objects, by pool id
};

/// Base of components that take several objects from a pool.
class ObjectPoolSpawnerBase : public engine::Component {
 public:
  int idToSpawn = 0;
  int howMuchToSpawn = 0;
  DESCRIBE(ObjectPoolSpawnerBase, engine::Component, idToSpawn, howMuchToSpawn)

  virtual void Init() {}
  virtual void Spawn() {}
};
