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

// Things that a level shows often and briefly aren't made and destroyed each time but taken and given back.
namespace Gushmere::Client {

// The nodes of one template. Free ones are handed out in turn; when all are used, one more is made.
class ObjectPool {
public:
    ObjectPool(std::function<Engine::Node&()> factory, int initialSize);
    void Warm(int capacity);  // makes so many more
    Engine::Node& GetItem();
    void ReleaseItem(Engine::Node& item);  // one that isn't handed out is logged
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
    std::unordered_map<const Engine::Node*, size_t> lookup;  // those handed out
    size_t lastIndex = 0;
};

// The pools of a scene, a template each:
//
//   PoolManager& pool = PoolManager::Of(GetScene());
//   Engine::Node& drop = pool.SpawnObject("level/oil_drop", position);
//   pool.ReleaseObject(drop);        // hidden until it is spawned again; don't keep or change it
//
// A spawned node keeps what its last user did to it, so set all that you need. Its components see Disabled and Enabled.
class PoolManager : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, logStatus))  // a line for each pool after frames that changed one

    // The scene's own; made on first use, on a node of its root.
    static PoolManager& Of(Engine::Scene& scene);
    static PoolManager* Find(Engine::Scene& scene);  // never makes it

    void WarmPool(std::string_view path, int size);  // throws if there is such a pool
    bool IsWarmed(std::string_view path) const { return pools.contains(path); }
    // Shown, at this place of the world. With a parent it moves there, and stays when it is given back.
    Engine::Node& SpawnObject(std::string_view path, Engine::Vec2 position = {}, float angle = 0,
                              Engine::Node* parent = nullptr);
    template <class T>
    T& SpawnObject(std::string_view path, Engine::Vec2 position = {}, float angle = 0) {
        return SpawnObject(path, position, angle).template Require<T>();
    }
    void ReleaseObject(Engine::Node& clone);
    static void GiveBack(Engine::Node& clone);  // to its scene's pool; one that comes from none is destroyed
    bool IsSpawned(const Engine::Node& clone) const;
    void releaseAll();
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

// In a scene's layout: makes some of a template before they are needed.
class PoolWarmer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, prefab), (int, poolSize, 10))

    void Start() override;
};

// On a template: gives its node back as soon as anything hides it.
class ObjectPoolRelease : public Engine::Component {
public:
    void Disabled() override;
};

}  // namespace Gushmere::Client
