#pragma once
#include "base/Handle.hpp"

namespace Engine {

using Base::Handle;
using Base::Tracked;

// A handle to a node that must exist in the same layout file. By default, the node's id is the name of the field.
template <class T>
class Child : public Handle<T> {
public:
    using Handle<T>::Handle;
};

}  // namespace Engine
