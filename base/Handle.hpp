#pragma once
#include <memory>
#include <stdexcept>
#include <type_traits>

namespace Base {

// Base class of all objects that a Handle can point to: nodes, components, scenes and others.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // handles to the original don't refer to its copy
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() {
        if (alive) *alive = false;
    }

    std::shared_ptr<const bool> Life() const {
        if (!alive) alive = std::make_shared<bool>(true);
        return alive;
    }

private:
    mutable std::shared_ptr<bool> alive;
};

// A pointer that becomes null when its object is destroyed. Keep handles, not raw pointers, from one frame to the next.
//
//   Handle<Wagon> wagon = someWagon;
//   if (wagon) wagon->Load();
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Handle(U* object)
        : life(object ? object->Life() : nullptr), object(object) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Handle(U& object) : Handle(&object) {}
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Handle(const Handle<U>& other)
        : Handle(other.Get()) {}

    T* Get() const { return life && *life ? object : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    // Throws if the object no longer exists. During a frame, such exceptions are logged and the game continues.
    T* operator->() const {
        if (T* alive = Get()) return alive;
        throw std::logic_error("a handle was used whose object is gone");
    }
    T& operator*() const { return *operator->(); }
    friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Handle& a, const T* b) { return a.Get() == b; }

private:
    std::shared_ptr<const bool> life;
    T* object = nullptr;
};

}  // namespace Base
