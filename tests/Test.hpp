#pragma once
#include <doctest/doctest.h>

#include <string>

// Adapts doctest for this project. Every test includes this header.

// Makes doctest print the text of a C string instead of its address.
template <>
struct doctest::StringMaker<const char*> {
    static String convert(const char* text) { return text ? text : "nothing"; }
};
