#pragma once
#include <doctest/doctest.h>

#include <string>

// Adapts doctest for this project. Every test includes this header.

// Converts a C string for doctest, which would otherwise print its address.
inline std::string Readable(const char* text) { return text ? text : "nothing"; }
template <class T>
const T& Readable(const T& value) {
    return value;
}
#undef CAPTURE
#define CAPTURE(value) INFO(#value " := ", Readable(value))
