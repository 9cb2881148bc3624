#pragma once
#include <doctest/doctest.h>

#include <string>

// What each test stands on.

// doctest would tell of a C string where it lies, not what it says.
inline std::string Readable(const char* text) { return text ? text : "nothing"; }
template <class T>
const T& Readable(const T& value) {
    return value;
}
#undef CAPTURE
#define CAPTURE(value) INFO(#value " := ", Readable(value))
