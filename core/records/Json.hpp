#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

// Records as JSON texts: one object whose keys are the field names, through the records' field lists. A fixed-point
// number is {"m_rawValue": n} (or, where an author wrote it, a plain decimal), an enumeration its number, an absent
// array null.
//
// The functions are defined in JsonFields.hpp and instantiated once a record, in a .cpp of its owner: the JSON library
// is too heavy for headers. core/level/LevelJson.cpp does so for a level's.
namespace Gushmere {

class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// An indent below 0 writes one line.
template <class Record>
std::string ToJson(const Record& record, int indent = -1);

// Patient: unknown keys are ignored, missing ones keep the record's default. A value of the wrong shape throws.
template <class Record>
Record FromJson(std::string_view text);

// For texts of our own: throws, too, and names them all, where keys are unknown or missing.
template <class Record>
Record FromJsonStrictly(std::string_view text);

}  // namespace Gushmere
