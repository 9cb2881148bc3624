#pragma once
#include "base/Handle.hpp"

namespace Engine {

using Base::Handle;
using Base::Tracked;

// A handle to a node of the same layout file that must exist. By default its id is the name of the field.
template <class T>
class Child : public Handle<T> {
public:
    using Handle<T>::Handle;
};

}  // namespace Engine
