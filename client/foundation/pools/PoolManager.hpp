#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

// Reuses objects that a level shows often and for a short time, instead of creating and destroying them.
namespace Gushmere::Client {

// Copies of one template. If all are in use, another one is created.
class ObjectPool {
public:
    ObjectPool(std::function<Engine::Node&()> factory, int initialSize);
    void Warm(int capacity);  // creates this many additional copies in advance
    Engine::Node& GetItem();
    void ReleaseItem(Engine::Node& item);  // logs an error if the object isn't in use
    size_t Count() const { return list.size(); }
    size_t CountUsedItems() const { return lookup.size(); }

private:
    struct Container {
        Engine::Handle<Engine::Node> Item;
        bool Used = false;
    };
    Engine::Node& Create();
    std::function<Engine::Node&()> factory;
    std::vector<Container> list;
    std::unordered_map<const Engine::Node*, size_t> lookup;  // the objects in use, with their index in the list
    size_t lastIndex = 0;
};

// The pools of a scene, one for each template:
//
//   PoolManager& pool = PoolManager::Of(GetScene());
//   Engine::Node& drop = pool.SpawnObject("level/oil_drop", position);
//   pool.ReleaseObject(drop);        // hidden until it is spawned again; don't keep or change it
//
// A reused node keeps the changes of its last user, so set all values that matter. Its components receive Disabled and
// Enabled.
class PoolManager : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, logStatus))  // logs the state of each pool after a change

    // Returns the scene's pools. Creates them on first use, on a node of their own.
    static PoolManager& Of(Engine::Scene& scene);
    static PoolManager* Find(Engine::Scene& scene);  // returns null if the scene has no pools

    void WarmPool(std::string_view path, int size);  // throws if the pool already exists
    bool IsWarmed(std::string_view path) const { return pools.contains(path); }
    // Shows an object at a position in the world. If a parent is given, the object becomes its child and stays there
    // after its release.
    Engine::Node& SpawnObject(std::string_view path, Engine::Vec2 position = {}, float angle = 0,
                              Engine::Node* parent = nullptr);
    template <class T>
    T& SpawnObject(std::string_view path, Engine::Vec2 position = {}, float angle = 0) {
        return SpawnObject(path, position, angle).template Require<T>();
    }
    void ReleaseObject(Engine::Node& clone);
    static void ReturnToPool(Engine::Node& clone);  // releases an object to its pool, or destroys it if it has none
    bool IsSpawned(const Engine::Node& clone) const;
    void releaseAll();  // for other editions
    void PrintStatus() const;

    void LateUpdate() override;

private:
    std::map<std::string, std::unique_ptr<ObjectPool>, std::less<>> pools;
    struct Spawned {
        Engine::Handle<Engine::Node> Clone;
        ObjectPool* Pool;
    };
    std::unordered_map<const Engine::Node*, Spawned> instances;
    bool dirty = false;
};

// Returns its node to the pool as soon as the node is hidden. Belongs on the root node of a template.
// For other editions.
class ObjectPoolRelease : public Engine::Component {
public:
    void Disabled() override;
};

}  // namespace Gushmere::Client
