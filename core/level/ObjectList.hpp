#pragma once
#include <cstddef>
#include <memory>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

namespace Gushmere {

// A list that only grows. Its objects never move, so references to them stay valid, and an object's index is its
// identity.
template <class T>
class ObjectList {
    static constexpr int ChunkSize = 16;
    using Slot = std::aligned_storage_t<sizeof(T), alignof(T)>;

    template <class List, class Value>
    class Walk {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        Walk() = default;
        Walk(List* list, int index) : list(list), at(list->Place(index)), index(index) {}
        Value& operator*() const { return *at; }
        Value* operator->() const { return at; }
        Walk& operator++() {
            at = ++index % ChunkSize == 0 ? list->Place(index) : at + 1;
            return *this;
        }
        Walk operator++(int) {
            Walk old = *this;
            ++*this;
            return old;
        }
        friend bool operator==(const Walk& a, const Walk& b) { return a.index == b.index; }

    private:
        List* list = nullptr;
        Value* at = nullptr;  // the current object, within its chunk
        int index = 0;
    };

public:
    ObjectList() = default;
    ObjectList(const ObjectList&) = delete;
    ObjectList& operator=(const ObjectList&) = delete;
    ~ObjectList() {
        for (int i = count; i-- > 0;) std::destroy_at(&Get(i));
    }

    template <class... Args>
    T& Add(Args&&... args) {
        if (count % ChunkSize == 0) chunks.push_back(std::make_unique<Slot[]>(ChunkSize));
        T* place = reinterpret_cast<T*>(&chunks.back()[static_cast<size_t>(count % ChunkSize)]);
        T* made = std::construct_at(place, std::forward<Args>(args)...);
        ++count;
        return *made;
    }

    int Count() const { return count; }
    bool Empty() const { return count == 0; }
    T& operator[](int index) { return CheckIndex(index), Get(index); }
    const T& operator[](int index) const { return CheckIndex(index), Get(index); }
    // Returns null for an index outside the list, including -1.
    T* Find(int index) { return index >= 0 && index < count ? &Get(index) : nullptr; }
    const T* Find(int index) const { return index >= 0 && index < count ? &Get(index) : nullptr; }
    // Returns -1 if the object isn't in this list.
    int IndexOf(const T& object) const {
        for (int i = 0; i < count; ++i) {
            if (&Get(i) == &object) return i;
        }
        return -1;
    }

    // Objects that are added during the iteration aren't visited. To visit them too, use an index and compare it with
    // Count at each step.
    auto begin() { return Walk<ObjectList, T>(this, 0); }
    auto end() { return Walk<ObjectList, T>(this, count); }
    auto begin() const { return Walk<const ObjectList, const T>(this, 0); }
    auto end() const { return Walk<const ObjectList, const T>(this, count); }

private:
    void CheckIndex(int index) const {
        if (index < 0 || index >= count) throw std::out_of_range("No such object in the level");
    }
    T& Get(int index) const { return *Place(index); }
    // Returns the address of an object, or null if the index is beyond the last chunk.
    T* Place(int index) const {
        const auto chunk = static_cast<size_t>(index / ChunkSize);
        if (chunk >= chunks.size()) return nullptr;
        return std::launder(reinterpret_cast<T*>(&chunks[chunk][static_cast<size_t>(index % ChunkSize)]));
    }

    std::vector<std::unique_ptr<Slot[]>> chunks;
    int count = 0;
};

}  // namespace Gushmere
