#pragma once
#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

namespace Base {

// Objects of the game, at most one of a type, that live as long as the app or the scene that holds them. They end in
// reverse order of their coming.
class Members {
public:
    ~Members() { Clear(); }
    template <class T, class... Args>
    T& Add(Args&&... args) {
        auto made = std::make_shared<T>(std::forward<Args>(args)...);
        T& object = *made;
        Put(typeid(T), std::move(made));
        return object;
    }
    // Null if there is none.
    template <class T>
    T* Get() const {
        for (const auto& [type, object] : list) {
            if (type == typeid(T)) return static_cast<T*>(object.get());
        }
        return nullptr;
    }
    // Made on first use, from these arguments.
    template <class T, class... Args>
    T& GetOrAdd(Args&&... args) {
        T* there = Get<T>();
        return there ? *there : Add<T>(std::forward<Args>(args)...);
    }
    bool IsEnding() const { return ending; }  // they end one by one: no time to begin anything
    void Clear() {
        ending = true;
        while (!list.empty()) {
            const auto last = std::move(list.back().second);
            list.pop_back();
        }
        ending = false;
    }

private:
    void Put(std::type_index type, std::shared_ptr<void> object);  // throws if there is one already
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> list;
    bool ending = false;
};

}  // namespace Base
