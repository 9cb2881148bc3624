#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

// Converts records to and from JSON through their field lists: one object whose keys are the field names. A fixed-point
// number is written as {"m_rawValue": n}, an enumeration as its number, an absent array as null. Readers also accept a
// plain decimal for a fixed-point number.
//
// The functions are defined in JsonFields.hpp and instantiated for each record in one .cpp file, as in
// core/level/LevelJson.cpp, because the JSON library is too slow to compile in headers.
namespace Gushmere {

class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Converts a record to JSON. A negative indent writes everything on one line.
template <class Record>
std::string ToJson(const Record& record, int indent = -1);

// Creates a record from JSON. Unknown keys are ignored, and missing keys keep the record's defaults. Throws if a value
// has the wrong type.
template <class Record>
Record FromJson(std::string_view text);

// Like FromJson, but also throws if keys are unknown or missing, and lists them all. Intended for the game's own rule
// texts.
template <class Record>
Record FromJsonStrictly(std::string_view text);

}  // namespace Gushmere
