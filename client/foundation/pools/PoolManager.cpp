#include "client/foundation/pools/PoolManager.hpp"

#include <stdexcept>

#include "base/Log.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Template.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PoolManager);
ENGINE_COMPONENT(ObjectPoolRelease);

namespace {

struct ScenePool {
    Engine::Handle<PoolManager> Manager;
};

constexpr Base::Log PoolLog("PoolManager");

}  // namespace

ObjectPool::ObjectPool(std::function<Engine::Node&()> factory, int initialSize) : factory(std::move(factory)) {
    Warm(initialSize);
}

void ObjectPool::Warm(int capacity) {
    for (int i = 0; i < capacity; ++i) Create();
}

Engine::Node& ObjectPool::Create() {
    Engine::Node& made = factory();
    list.push_back({made, false});
    return made;
}

Engine::Node& ObjectPool::GetItem() {
    // Continues the search after the last used object, so that all objects are used equally.
    for (size_t tried = 0; tried < list.size(); ++tried) {
        lastIndex = (lastIndex + 1) % list.size();
        Container& next = list[lastIndex];
        if (next.Used && next.Item) continue;
        if (!next.Item) {  // another component has destroyed the object
            std::erase_if(lookup, [&](const auto& used) { return used.second == lastIndex; });
            next.Item = factory();
        }
        next.Used = true;
        lookup[next.Item.Get()] = lastIndex;
        return *next.Item;
    }
    Engine::Node& made = Create();
    list.back().Used = true;
    lookup[&made] = list.size() - 1;
    return made;
}

void ObjectPool::ReleaseItem(Engine::Node& item) {
    const auto found = lookup.find(&item);
    if (found == lookup.end())
        return PoolLog.Warn("This object pool does not contain the item provided: {}", item.GetPath());
    list[found->second].Used = false;
    lookup.erase(found);
}

PoolManager* PoolManager::Find(Engine::Scene& scene) {
    const ScenePool* there = scene.Members.Get<ScenePool>();
    return there ? there->Manager.Get() : nullptr;
}

PoolManager& PoolManager::Of(Engine::Scene& scene) {
    if (PoolManager* there = Find(scene)) return *there;
    auto& made = scene.GetRoot().AddChild("pool").Add<PoolManager>();
    scene.Members.GetOrAdd<ScenePool>().Manager = made;
    return made;
}

void PoolManager::WarmPool(std::string_view path, int size) {
    if (IsWarmed(path)) throw std::logic_error("Pool for prefab " + std::string(path) + " has already been created");
    const auto make = [this, path = std::string(path)]() -> Engine::Node& {
        Engine::Node& clone = GetNode().AddChild(path);
        clone.SetActive(false);
        Engine::BuildTemplate(clone, path);
        clone.SetActive(false);  // copies stay hidden until they are needed
        return clone;
    };
    pools.emplace(path, std::make_unique<ObjectPool>(make, size));
    dirty = true;
}

Engine::Node& PoolManager::SpawnObject(std::string_view path, Engine::Vec2 position, float angle,
                                       Engine::Node* parent) {
    if (!IsWarmed(path)) WarmPool(path, 1);
    ObjectPool& pool = *pools.find(path)->second;
    Engine::Node& clone = pool.GetItem();
    instances[&clone] = {clone, &pool};
    if (parent) clone.SetParent(*parent, true);
    clone.SetWorldPosition(position);
    clone.SetAngle(angle);
    clone.SetActive(true);
    dirty = true;
    return clone;
}

bool PoolManager::IsSpawned(const Engine::Node& clone) const {
    const auto found = instances.find(&clone);
    return found != instances.end() && found->second.Clone == &clone;
}

void PoolManager::ReleaseObject(Engine::Node& clone) {
    if (IsSpawned(clone)) {
        ObjectPool* pool = instances.at(&clone).Pool;
        instances.erase(&clone);
        pool->ReleaseItem(clone);
        dirty = true;
    } else {
        PoolLog.Warn("No pool contains the object: {}", clone.GetPath());
    }
    clone.SetActive(false);
}

void PoolManager::ReturnToPool(Engine::Node& clone) {
    PoolManager* pool = Find(clone.GetScene());
    pool && pool->IsSpawned(clone) ? pool->ReleaseObject(clone) : clone.Destroy();
}

void PoolManager::releaseAll() {
    const auto all = std::exchange(instances, {});
    for (const auto& [node, spawned] : all) {
        if (!spawned.Clone) continue;
        spawned.Pool->ReleaseItem(*spawned.Clone);
        spawned.Clone->SetActive(false);
    }
    dirty = true;
}

void PoolManager::PrintStatus() const {
    for (const auto& [path, pool] : pools) {
        PoolLog.Info("Object Pool for Prefab: {} In Use: {} Total {}", path, pool->CountUsedItems(), pool->Count());
    }
}

void PoolManager::LateUpdate() {
    if (logStatus && dirty) PrintStatus();
    dirty = false;
}

// Creates copies of a template when the scene opens, before they are needed.
class PoolWarmer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, prefab), (int, poolSize, 10))

    void Start() override {
        PoolManager& pool = PoolManager::Of(GetScene());
        if (!pool.IsWarmed(prefab)) pool.WarmPool(prefab, poolSize);
    }
};
ENGINE_COMPONENT(PoolWarmer);

void ObjectPoolRelease::Disabled() {
    PoolManager* pool = PoolManager::Find(GetScene());
    if (pool && pool->IsSpawned(GetNode())) pool->ReleaseObject(GetNode());
}

}  // namespace Gushmere::Client
