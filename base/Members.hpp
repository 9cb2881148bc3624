#pragma once
#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

namespace Base {

// Holds at most one object of each type, for as long as the app or scene that owns this container exists. The objects
// are destroyed in reverse order of creation.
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
    // Returns the object of this type, or null if there is none.
    template <class T>
    T* Get() const {
        for (const auto& [type, object] : list) {
            if (type == typeid(T)) return static_cast<T*>(object.get());
        }
        return nullptr;
    }
    // Returns the object of this type. If there is none yet, creates it from these arguments.
    template <class T, class... Args>
    T& GetOrAdd(Args&&... args) {
        T* there = Get<T>();
        return there ? *there : Add<T>(std::forward<Args>(args)...);
    }
    bool IsEnding() const { return ending; }  // true while Clear destroys the objects; no new work should begin then
    void Clear() {
        ending = true;
        while (!list.empty()) {
            const auto last = std::move(list.back().second);
            list.pop_back();
        }
        ending = false;
    }

private:
    void Put(std::type_index type, std::shared_ptr<void> object);  // throws if there already is an object of this type
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> list;
    bool ending = false;
};

}  // namespace Base
