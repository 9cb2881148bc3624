#pragma once
#include <doctest/doctest.h>

#include <string>

// Included by all tests.

// Otherwise doctest would print the address of a C string.
inline std::string Readable(const char* text) { return text ? text : "nothing"; }
template <class T>
const T& Readable(const T& value) {
    return value;
}
#undef CAPTURE
#define CAPTURE(value) INFO(#value " := ", Readable(value))
