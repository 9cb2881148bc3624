#pragma once
#include "base/Handle.hpp"

namespace Engine {

using Base::Handle;
using Base::Tracked;

// A handle that a layout must fill: it finds the node named like the field (or as the layout says) in the same file.
template <class T>
class Child : public Handle<T> {
public:
    using Handle<T>::Handle;
};

}  // namespace Engine
